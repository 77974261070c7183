import type { NotificationCounts } from '@/modules/settings/notifications/notificationService'
import type { Handlers } from '../platform'

export const notifications: Handlers = {
  internal_notification_count: { GET: (): NotificationCounts => ({ notification_count: 2, todo_count: 1 }) },
}
