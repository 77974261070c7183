import { Orvia } from '@/core/orvia'

/** Updates the header's count of notifications and to-dos after a change. */
export function updateNotificationTodoCount(): void {
  Orvia.services.notificationService.recount().catch(() => {})
}

declare module '@/core/orvia' {
  interface RootScope { eventCount?: number }
}
