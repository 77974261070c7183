import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

export interface NotificationCounts {
  /** Unread ones. */
  notification_count: number
  /** Open to-dos. */
  todo_count: number
}

const { endpoints } = OV_CONSTANTS.APIUrls

/** What the platform has to tell the member. */
export class NotificationService {
  constructor(private services: Services) {}
  #counts?: Promise<NotificationCounts>

  /** Whoever asks while a request is under way shares its answer. */
  getNotificationCount(): Promise<NotificationCounts> {
    if (this.#counts) return this.#counts
    const asked = this.#askForCounts().finally(() => { if (this.#counts === asked) this.#counts = undefined })
    return this.#counts = asked
  }
  /** An answer that is still on its way belongs to the member who has just left. */
  clearNotificationCountDefer() { this.#counts = undefined }

  async #askForCounts() {
    const { badgeService, commonUtils, Divurodarez } = this.services
    try {
      const counts = await Divurodarez.one(endpoints.internal_notification_count).get<NotificationCounts>()
      void badgeService.setCount(counts.notification_count)
      return counts
    } catch (error) {
      commonUtils.captureException(
        `Notifications Count | An error occurred in getNotificationCount: ${JSON.stringify(error)}`)
      throw error
    }
  }
}

declare module '@/core/orvia' {
  interface Services { notificationService: NotificationService }
}
Orvia.service('notificationService', (services) => new NotificationService(services))
