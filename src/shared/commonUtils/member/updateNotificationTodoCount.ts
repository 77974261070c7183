/*
 * Starts a recount without waiting for it; a failed one goes unnoticed.
 */
import { Orvia } from '@/core/orvia'

export function updateNotificationTodoCount(): void {
  Orvia.services.notificationService.recount().catch(() => {})
}

declare module '@/core/orvia' {
  interface RootScope { eventCount?: number }
}
