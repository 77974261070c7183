import { computed, nextTick, reactive, ref, watchEffect } from 'vue'
import { focusPage } from '@/core/focusPage'
import { countsAsSeen } from '@/core/guard/countsAsSeen'
import { loading } from '@/core/loading/loading'
import { leaveFor, openPath } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { lookFirst, OUTDATED, outdated } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { whenBackInFront } from '@/core/whenBackInFront'
import type { MemberNotification } from './notificationService'

const PAGE = 'Notifications'

/** Opening the list marks all notifications as read. */
export function NotificationsCtrl({ commonUtils, mixPanelService, notificationService }: Services) {
  const data = notificationService.getNotificationsLocalData()
  /** Removed notifications leave the list at once, and come back if the platform still has them. */
  const removed = ref(new Set<number>())
  /** The unread count from before this page marked all as read. */
  const before = ref<number>()
  watchEffect(() => { before.value ??= data.notification_count })
  const isCountedAnew = ref(false)

  const vm = reactive({
    page: loading(() => notificationService.getNotifications(true)),
    unread: computed(() => isCountedAnew.value ? data.notification_count : before.value),
    notifications: computed(() => data.notification_list.filter(({ id }) => !removed.value.has(id))),
    removing: sending(() => translateMarkup('An error occurred while removing notification. Please contact us at [[email]].')),
    clearing: sending(({ message, status }) => status === OUTDATED ? message
      : translateMarkup('An error occurred while clearing all notifications. Please contact us at [[email]].')),
    // No failure text: the entry stays, and can be pressed again.
    opening: sending(() => undefined, { mayRepeat: true }),
    removeNotification, clearNotifications, redirectNotification,
    tellOfClick: (entry: MemberNotification) => track('Clicked Notification', entry),
    goToDashboard: () => { void leaveFor('dashboard') },
  })

  /** Passes the page's name along, as some events are sent after the member has left the page. */
  const track = (event: string, entry?: MemberNotification) => mixPanelService.trackEvent(
    event, entry && { notificationMessage: entry.message, notificationId: entry.id }, true, PAGE, PAGE)

  function countAnew() {
    isCountedAnew.value = true
    commonUtils.updateNotificationTodoCount()
  }

  function redirectNotification(entry: MemberNotification) {
    vm.tellOfClick(entry)
    const path = entry.notification?.internal_redirect_url
    if (!path) return
    if (entry.clicked || !countsAsSeen()) openPath(path)
    else void vm.opening.send(() => notificationService.clicked(entry.id), () => openPath(path), { about: entry.id })
  }

  function removeNotification(entry: MemberNotification) {
    removed.value.add(entry.id)
    track('Clicked x', entry)
    return vm.removing.send(async () => {
      await notificationService.removeNotification(entry.id).catch(async (error: unknown) => {
        // If the first try or another tab has removed the notification already, there is nothing left to do.
        const kept = await notificationService.getNotifications().catch(() => [entry])
        if (!kept.some(({ id }) => id === entry.id)) return
        removed.value.delete(entry.id)
        throw error
      })
      countAnew()
    }, undefined, { about: entry.id })
  }

  /** Checks for new notifications first. Otherwise they would be cleared unseen. */
  function clearNotifications() {
    return vm.clearing.send(async () => {
      const seen = data.notification_list.map(({ id }) => id)
      const newest = await lookFirst(() => notificationService.getNotifications(true))
      if (!newest.every(({ id }) => seen.includes(id))) {
        throw outdated(translate('New notifications have come in. Please look at them and try again.'))
      }
      await notificationService.clearNotifications()
      track('Notification Clear')
      countAnew()
    }, focusLeft)
  }
  /** The pressed button is gone. On the phone nothing takes its place, so the page gets the focus. */
  async function focusLeft() {
    await nextTick()
    if (document.activeElement === document.body) focusPage()
  }
  // Notifications may have come since the page said that there are none.
  whenBackInFront(() => notificationService.getNotifications(true), (data) => { Object.assign(vm.page, { data, error: undefined }) })
  return vm
}
export type NotificationsCtrl = ReturnType<typeof NotificationsCtrl>
