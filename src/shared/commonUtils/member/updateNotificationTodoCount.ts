import { Orvia } from '@/core/orvia'

/** Counts anew what waits for the member. The service keeps the sum, which the header shows. */
export function updateNotificationTodoCount(): void {
  Orvia.services.notificationService.getNotificationCount().catch(() => {})
}

declare module '@/core/orvia' {
  interface RootScope { eventCount?: number }
}
