import { computed, reactive, ref } from 'vue'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import type { TextValues } from '@/core/texts/texts'
import type { MemberNotification } from './notificationService'

/** What the platform has told the member. Opening the list marks all of it as read. */
export function NotificationsCtrl({ commonUtils, mixPanelService, notificationService }: Services) {
  const data = notificationService.getNotificationsLocalData()
  /** They leave the list at once, whatever becomes of the request. */
  const removed = ref(new Set<number>())
  const newest = latest()

  const vm = reactive({
    ajaxLoading: false,
    apiError: undefined as Markup | undefined,
    notifications: computed(() => data.notification_list.filter(({ id }) => !removed.value.has(id))),
    removeNotification, clearNotifications, redirectNotification,
    goToDashboard: () => { void commonUtils.goToState('dashboard') },
  })

  const track = (event: string, { id, message }: MemberNotification) =>
    mixPanelService.trackEvent(event, { notificationMessage: message, notificationId: id })

  async function attempt(request: () => Promise<unknown>, failure: string, values?: TextValues) {
    vm.apiError = undefined
    try {
      await request()
    } catch (error) {
      if (commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) return
      vm.apiError = translateMarkup(failure, values)
    }
  }
  async function load(...attempted: Parameters<typeof attempt>) {
    vm.ajaxLoading = true
    await attempt(...attempted)
    vm.ajaxLoading = false
  }

  async function redirectNotification(entry: MemberNotification) {
    track('Clicked Notification', entry)
    const path = entry.notification.internal_redirect_url
    if (!path) return
    if (!entry.clicked) {
      vm.ajaxLoading = true
      try {
        await newest(notificationService.clicked(entry.id))
      } catch {
        vm.ajaxLoading = false
        return
      }
    }
    commonUtils.completeTask(path, 'notifications')
  }

  async function removeNotification(entry: MemberNotification) {
    if (removed.value.has(entry.id)) return
    removed.value.add(entry.id)
    track('Clicked x', entry)
    await attempt(async () => {
      await notificationService.removeNotification(entry.id)
      commonUtils.updateNotificationTodoCount()
    }, 'An error occurred while removing notification. Please contact us at [[email]].')
  }

  function clearNotifications() {
    return load(async () => {
      await notificationService.clearNotifications()
      mixPanelService.trackEvent('Notification Clear')
      commonUtils.updateNotificationTodoCount()
    }, 'An error occurred while clearing all notifications. Please contact us at [[email]].')
  }

  void load(
    () => notificationService.getNotifications(true), 'An error occurred while loading notifications.[[emailLink]].',
    { emailLink: markup` ${translateMarkup('Please contact us at [[email]]')}` })
  return vm
}
export type NotificationsCtrl = ReturnType<typeof NotificationsCtrl>
