import { Orvia } from '@/core/orvia'
import type { TabListItem } from '@/shared/tab_list/tab_list.vue'

/** The tabs for to-dos and notifications. `unread` overrides the count of notifications. */
export function waitingTabs(unread?: number): TabListItem[] {
  const { notification_count, todo_count } = Orvia.services.notificationService.getNotificationsLocalData()
  return [
    { tab_id: 'to_dos', state: ['todo_page'], action_state: 'todo_page', count: todo_count },
    { tab_id: 'notifications', state: ['notifications'], action_state: 'notifications', count: unread ?? notification_count },
  ]
}
