import { Orvia } from '@/core/orvia'

/** Counts anew what waits for the member; the header shows it. */
export function updateNotificationTodoCount(): void {
  Orvia.services.notificationService.getNotificationCount().then(({ notification_count, todo_count }) => {
    Orvia.rootScope.eventCount = notification_count + todo_count
  }, () => {})
}

declare module '@/core/orvia' {
  interface RootScope { eventCount?: number }
}
