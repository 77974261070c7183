import { Orvia } from '@/core/orvia'

/** Counts anew what waits for the member once something of it has changed. The service keeps the sum, which the header shows. */
export function updateNotificationTodoCount(): void {
  Orvia.services.notificationService.recount().catch(() => {})
}

declare module '@/core/orvia' {
  interface RootScope { eventCount?: number }
}
