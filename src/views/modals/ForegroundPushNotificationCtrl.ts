/*
 * Shows the push notifications that arrive while the app is open, and refreshes the service's
 * buffer at a fixed interval.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { every } from '@/core/timers'

export function ForegroundPushNotificationCtrl({ pushNotificationService }: Services) {
  const { activeNotifications } = pushNotificationService
  every(OV_CONSTANTS.REFRESH_PUSH_NOTIFICATION_BUFFER_TIMEOUT, () => pushNotificationService.refreshBuffer())

  return {
    notifications: activeNotifications,
    viewNotification(redirectURL: string) {
      void pushNotificationService.openMessage(redirectURL)
      pushNotificationService.cleanup()
    },
    clearNotification(index: number) {
      // Removes the entry from the service's own array, which the screen shows as well; changing a
      // copy would leave both as they were.
      activeNotifications.splice(index, 1)
      pushNotificationService.refreshBuffer()
    },
  }
}
