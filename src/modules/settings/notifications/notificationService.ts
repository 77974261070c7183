import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { countsAsSeen } from '@/core/guard/countsAsSeen'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import moment from '@/core/texts/moment'

export interface NotificationCounts {
  /** Number of unread notifications. */
  notification_count: number
  todo_count: number
}
export interface MemberNotification {
  id: number
  /** May hold markup. */
  message: string
  clicked?: boolean
  notification?: {
    created_at: string
    /** Path of the screen that it is about. */
    internal_redirect_url?: string
    notification_image?: string
    notification_type?: { image?: string }
  } | null
}
export interface NotificationSettingCategory {
  category_name: string
  notifications: {
    notification_name: string
    delivery_types: { delivery_name: string, is_on: boolean, user_notification_preference_id: number }[]
  }[]
}
export interface NotificationData extends Partial<NotificationCounts> { notification_list: MemberNotification[] }

const { APIUrls: { endpoints }, ISO_DATETIME_FORMAT } = OV_CONSTANTS

export class NotificationService {
  constructor(private services: Services) {}
  /** The last request for the counts, done or under way. */
  #counts?: Promise<NotificationCounts>
  #isSettled = false
  /** Raised at every change of member, so that late answers for the previous one are ignored. */
  #member = 0
  /** Requests for the counts are numbered, so that a late answer doesn't replace a newer one. */
  #lastAsked = 0
  #lastHeard = 0
  /** Requests for the list are numbered, too: an answer from before a removal would bring the notification back. */
  #listsAsked = 0
  #listShown = 0
  readonly #data = reactive<NotificationData>({ notification_list: [] })

  /** The one record that all screens show; later answers are merged into it. */
  getNotificationsLocalData = () => this.#data

  async getNotifications(markRead = false): Promise<MemberNotification[]> {
    const member = this.#member
    const asked = ++this.#listsAsked
    const list = recordsOf(
      await this.services.Divurodarez.one(endpoints.notifications).inBackground().get<MemberNotification[] | null>())
    if (member !== this.#member || asked < this.#listShown) return list
    this.#listShown = asked
    this.#data.notification_list = list
    if (markRead && countsAsSeen()) void this.clearNotificationCount()
    return list
  }

  async removeNotification(id: number) {
    await this.services.Divurodarez.one(endpoints.remove_notification, id).remove()
    return this.#refresh(this.#data.notification_list.filter((one) => one.id !== id))
  }

  async clearNotifications() {
    await this.services.Divurodarez.one(endpoints.clear_notifications).remove()
    return this.#refresh([])
  }

  /** Shows the remaining notifications at once, even if the list can't be loaded again. */
  #refresh(left: MemberNotification[]) {
    this.#data.notification_list = left
    this.#listShown = this.#listsAsked + 1
    return this.getNotifications().catch(() => left)
  }

  clicked(id: number) {
    const { base, clicked } = endpoints.clicked_notifications
    return this.services.Divurodarez.one(base, id, clicked).post({})
  }

  /** Reports to the platform that the member has seen the list. */
  async clearNotificationCount() {
    const seen = { read_at: moment().format(ISO_DATETIME_FORMAT), device_timezone: moment.tz.guess() }
    await this.#count('Clear Notifications Count | An error occurred in clearNotificationCount:',
      () => this.services.Divurodarez.one(endpoints.internal_notification_count).inBackground().put(seen), 0).catch(() => {})
  }

  /** Calls made while a request is under way share its answer. */
  getNotificationCount(): Promise<NotificationCounts> {
    if (this.#counts && !this.#isSettled) return this.#counts
    this.#isSettled = false
    const asked = this.#count('Notifications Count | An error occurred in getNotificationCount: ',
      () => this.services.Divurodarez.one(endpoints.internal_notification_count).inBackground().get())
    this.#counts = asked
    const settle = (counts?: typeof asked) => {
      if (this.#counts !== asked) return
      this.#counts = counts
      this.#isSettled = true
    }
    // A failure isn't cached.
    asked.then(() => settle(asked), () => settle())
    return asked
  }
  /** Counts again after a change, which a request under way may miss. */
  async recount() {
    const member = this.#member
    if (this.#counts && !this.#isSettled) await this.#counts.catch(() => {})
    if (member === this.#member) await this.getNotificationCount()
  }
  getCachedNotificationCount = () => this.#counts ?? this.getNotificationCount()
  getNotificationsDataFetched = () => this.#isSettled

  /** Clears everything for the next member. Answers still under way are for the last one, and ignored. */
  clearNotificationCountDefer() {
    this.#counts = undefined
    this.#isSettled = false
    this.#member++
    Object.assign(this.#data, { notification_list: [], notification_count: undefined, todo_count: undefined })
    Orvia.rootScope.eventCount = undefined
  }

  getNotificationSettings = async () => recordsOf(
    await this.services.Divurodarez.one(endpoints.notifications_settings.base).inBackground().get<NotificationSettingCategory[] | null>())

  updateNotificationPreference(id: number, setting: { is_on: boolean }) {
    const { base, update } = endpoints.notifications_settings
    return this.services.Divurodarez.one(base, id, update).inBackground().put(setting)
  }

  /** `badge` is the number on the app's icon, if that isn't the number of unread notifications. */
  async #count(failure: string, ask: () => Promise<NotificationCounts>, badge?: number) {
    const member = this.#member
    const asked = ++this.#lastAsked
    try {
      const counts = await ask()
      if (member === this.#member && asked > this.#lastHeard) {
        this.#lastHeard = asked
        const { notification_count: unread, todo_count: open } = Object.assign(this.#data, counts)
        Orvia.rootScope.eventCount = (unread ?? 0) + (open ?? 0)
        void this.services.badgeService.setCount(badge ?? unread ?? 0)
      }
      return counts
    } catch (error) {
      // Logs only parts of the error, as its request has the session's token.
      const { status, response } = error as Partial<ApiError>
      this.services.commonUtils.captureException(
        failure + JSON.stringify({ status, address: response?.config.url, answer: response?.data }))
      throw error
    }
  }
}

declare module '@/core/orvia' {
  interface Services { notificationService: NotificationService }
}
Orvia.service('notificationService', (services) => new NotificationService(services))

forgetWithMember({ forget: () => Orvia.services.notificationService.clearNotificationCountDefer() })

// The header shows the counts, so load them right after sign-in, without waiting for the first page.
Orvia.listen('isLoggedIn', (isSignedIn) => {
  if (isSignedIn) Orvia.services.notificationService.getNotificationCount().catch(() => {})
})
