/*
 * Runs the shared notification service against fake requests, both alone and beneath
 * `NotificationsCtrl`. The fake `Divurodarez.one` ignores the address, so the list and the counts
 * take their answers from the same `get`, and queued answers must stand in the order in which the
 * code asks. The service's state outlives a test, so it is cleared before each one. Some tests
 * keep a promise's `resolve` in `answer` to decide when a late answer arrives.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/services'
import LoadState from '@/shared/load_state/load_state.vue'
import { NotificationsCtrl } from './NotificationsCtrl'
import './notificationService'

const { commonUtils, Divurodarez, notificationService } = Orvia.services
/**
 * Clearing empties this record in place, so the reference stays good for the whole file.
 */
const data = notificationService.getNotificationsLocalData()
const counts = (notification_count: number, todo_count = 0) => ({ notification_count, todo_count })
const get = vi.fn()
const put = vi.fn()
const setCount = vi.fn()

beforeEach(() => {
  // Also drops queued answers that a test left unused, which would otherwise go to the next test's
  // first request.
  get.mockReset()
  Orvia.service('badgeService', () => ({ setCount }) as never)
  // Reads and counts go through `inBackground()`, removals don't. Tests that really remove
  // something therefore set up their own fake with `remove`.
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ get, inBackground: () => ({ get, put }) } as never)
  // Raises the member number too, so an answer still under way from an earlier test is ignored.
  notificationService.clearNotificationCountDefer()
})

test('counts asked for twice at once come from one request, later ones are asked for anew', async () => {
  get.mockResolvedValue(counts(4, 2))
  await Promise.all([notificationService.getNotificationCount(), notificationService.getNotificationCount()])
  expect(get).toHaveBeenCalledOnce()
  expect(data).toMatchObject(counts(4, 2))
  // The event count is the sum of both counts: 4 unread and 2 to-dos.
  expect(Orvia.rootScope.eventCount).toBe(6)
  // The first request has settled by now, so its promise is no longer shared.
  await notificationService.getNotificationCount()
  expect(get).toHaveBeenCalledTimes(2)
})

test('counts that failed are no answer for whoever asks next', async () => {
  get.mockRejectedValueOnce(new ApiError(500, { status: 500, data: {}, config: { url: '', method: 'GET', params: {} } })).mockResolvedValue(counts(4))
  await expect(notificationService.getNotificationCount()).rejects.toMatchObject({ status: 500 })
  // A failure counts as settled as well, but its promise is dropped. That is why the cached getter
  // below has to ask again and gets the 4.
  expect(notificationService.getNotificationsDataFetched()).toBe(true)
  expect(await notificationService.getCachedNotificationCount()).toEqual(counts(4))
})

test('a change during a count is counted, too', async () => {
  // The first answer still has the 2 to-dos from before the change, the second has 1.
  get.mockResolvedValueOnce(counts(4, 2)).mockResolvedValue(counts(4, 1))
  void notificationService.getNotificationCount()
  commonUtils.updateNotificationTodoCount()
  commonUtils.updateNotificationTodoCount()
  await flushPromises()
  // Both changes wait for the count under way and then share one new request: two requests instead
  // of three, and 4 + 1 = 5.
  expect([get.mock.calls.length, Orvia.rootScope.eventCount]).toEqual([2, 5])
})

test('opening the list clears the number on the icon, and to-dos go on counting when the answer doesn\'t name them', async () => {
  get.mockResolvedValueOnce(counts(4, 2)).mockResolvedValue([])
  put.mockResolvedValue({ notification_count: 1 })
  await notificationService.getNotificationCount()
  await notificationService.getNotifications(true)
  await flushPromises()
  expect([setCount.mock.lastCall, Orvia.rootScope.eventCount]).toEqual([[0], 3])
})

test('a helper who may only see parts of the record reads the list, and it stays new to the member', async () => {
  Orvia.services.appStorage.set('user_info', { is_original_user: false })
  // `beforeEach` doesn't reset `put`, so calls from earlier tests would be found below.
  put.mockClear()
  get.mockResolvedValue([])
  await notificationService.getNotifications(true)
  expect(put).not.toHaveBeenCalled()
  // Later tests expect that opening the list marks it as read, which this stored user would
  // prevent.
  Orvia.services.appStorage.remove('user_info')
})

test('whoever has no notifications or settings yet gets empty lists', async () => {
  get.mockResolvedValue(null)
  expect([await notificationService.getNotifications(), await notificationService.getNotificationSettings()]).toEqual([[], []])
  expect(data.notification_list).toEqual([])
})

test('a count that was asked for before the list was opened, and comes late, brings no number back', async () => {
  let answer!: (value: unknown) => void
  // The first `get` is the count, which stays open; the list comes from the second.
  get.mockReturnValueOnce(new Promise((resolve) => { answer = resolve })).mockResolvedValue([])
  put.mockResolvedValue(counts(0, 2))
  const late = notificationService.getNotificationCount()
  await notificationService.getNotifications(true)
  await flushPromises()
  // If the count was request 1, the `put` was request 2 and has been heard already. An answer with
  // a lower number than the last one heard is not merged, so the 4 never shows.
  answer(counts(4, 2))
  await late
  expect([setCount.mock.lastCall, data.notification_count]).toEqual([[0], 0])
})

test('nothing of one member reaches the next, not even an answer that comes late', async () => {
  let answer!: (value: unknown) => void
  // Each request replaces `answer`, so it always settles the newest one.
  get.mockImplementation(() => new Promise((resolve) => { answer = resolve }))
  const ofCount = notificationService.getNotificationCount()
  answer(counts(4))
  await ofCount
  void notificationService.getNotifications()
  notificationService.clearNotificationCountDefer()
  expect(data).toEqual({ notification_list: [], notification_count: undefined, todo_count: undefined })
  expect(Orvia.rootScope.eventCount).toBeUndefined()
  // The list was asked for before the member changed, so it is returned to its caller but not
  // stored.
  answer([{ id: 1, message: 'Your results are in' }])
  await flushPromises()
  expect(data.notification_list).toEqual([])

  // The same for a count: the 9 belongs to the previous member and must not set the event count.
  commonUtils.updateNotificationTodoCount()
  notificationService.clearNotificationCountDefer()
  answer(counts(9))
  await flushPromises()
  expect(Orvia.rootScope.eventCount).toBeUndefined()
})

test('a failure is reported without the request that carried the session', async () => {
  const report = vi.spyOn(commonUtils, 'captureException').mockImplementation(() => {})
  const config = { url: '/counts/', method: 'GET', params: {}, headers: { authorization: 'Token secret' } }
  get.mockRejectedValue(new ApiError(500, { status: 500, data: { detail: 'busy' }, config }))
  await expect(notificationService.getNotificationCount()).rejects.toThrow()
  // Compares the whole text, so a header that slipped into the report would fail the test.
  expect(report).toHaveBeenCalledWith(
    'Notifications Count | An error occurred in getNotificationCount: {"status":500,"address":"/counts/","answer":{"detail":"busy"}}')
})

test('what could not be removed is no longer told of once the whole list is cleared, nor the other way round', async () => {
  const entry = { id: 1, message: 'Your results are in', notification: { created_at: '2027-01-05' } }
  get.mockResolvedValue([entry])
  const failure = new ApiError(400, { status: 400, data: {}, config: { url: '/', method: 'DELETE', params: {} } })
  // Replaces the service's own method, so only the controller's handling is tested. After the
  // refusal it reads the list, still finds the entry there, and therefore tells of the failure.
  const remove = vi.spyOn(notificationService, 'removeNotification').mockRejectedValueOnce(failure).mockResolvedValue([])
  const clear = vi.spyOn(notificationService, 'clearNotifications').mockRejectedValueOnce(failure)
  // The scope owns the controller's watchers and computed values, as there is no component here.
  const vm = effectScope().run(() => NotificationsCtrl(Orvia.services))!
  const told = () => [!!vm.removing.failure, !!vm.clearing.failure]
  await vm.removeNotification(entry)
  expect(told()).toEqual([true, false])
  await vm.clearNotifications()
  expect(told()).toEqual([false, true])
  await vm.removeNotification(entry)
  expect(told()).toEqual([false, false])
  // The next tests need the real methods again, down to the fake request.
  remove.mockRestore()
  clear.mockRestore()
})

test('what another tab has removed goes without a complaint, and a list from before a removal brings nothing back', async () => {
  const [old, other] = [1, 2].map((id) => ({ id, message: 'Your results are in', notification: { created_at: '2027-01-05' } }))
  const refused = new ApiError(400, { status: 400, data: {}, config: { url: '/', method: 'DELETE', params: {} } })
  const remove = vi.fn().mockRejectedValueOnce(refused).mockResolvedValue(undefined)
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ get, remove, inBackground: () => ({ get, put }) } as never)
  get.mockResolvedValueOnce([old, other]).mockResolvedValue([other])
  put.mockResolvedValue(counts(0))
  const vm = effectScope().run(() => NotificationsCtrl(Orvia.services))!
  await flushPromises()
  // The removal is refused, but the list read afterwards has only `other`. The wanted result is
  // there already, so no failure is told.
  await vm.removeNotification(old!)
  expect([vm.removing.failure, vm.notifications]).toEqual([undefined, [other]])

  let answer!: (value: unknown) => void
  get.mockReturnValueOnce(new Promise((resolve) => { answer = resolve })).mockResolvedValue([])
  const late = notificationService.getNotifications()
  // If the open request was list 3, the removal moves the mark of the list shown to 4. The answer
  // to 3 is then too old to be stored, while the reload, number 4, still is.
  await notificationService.removeNotification(2)
  answer([other])
  await late
  expect(data.notification_list).toEqual([])
})

test('what has come since the list was read is shown before anybody clears it', async () => {
  const [old, newer] = [1, 2].map((id) => ({ id, message: 'Your results are in' }))
  const remove = vi.fn().mockResolvedValue(undefined)
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ get, remove, inBackground: () => ({ get, put }) } as never)
  get.mockResolvedValueOnce([old]).mockResolvedValue([newer, old])
  put.mockResolvedValue(counts(0))
  const vm = effectScope().run(() => NotificationsCtrl(Orvia.services))!
  await flushPromises()
  // Only id 1 had been seen, and the fresh look finds 2 and 1, so nothing is sent. That look also
  // puts both on the page, which lets the second try go through.
  await vm.clearNotifications()
  expect([remove.mock.calls.length, vm.notifications, !!vm.clearing.failure]).toEqual([0, [newer, old], true])
  await vm.clearNotifications()
  expect([remove.mock.calls.length, vm.clearing.failure]).toEqual([1, undefined])
})

test('the tab goes on saying how many are new while the member reads them, until one is removed', async () => {
  const entry = { id: 1, message: 'Your results are in' }
  const remove = vi.fn().mockResolvedValue(undefined)
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ get, remove, inBackground: () => ({ get, put }) } as never)
  get.mockResolvedValueOnce(counts(2)).mockResolvedValue([entry])
  put.mockResolvedValue(counts(0))
  // The counts have to be there before the controller starts, as it keeps the first unread count
  // it meets. Otherwise that would be the 0 from marking the list as read.
  await notificationService.getNotificationCount()
  const vm = effectScope().run(() => NotificationsCtrl(Orvia.services))!
  await flushPromises()
  expect([data.notification_count, vm.unread]).toEqual([0, 2])
  // A removal switches the tab from the remembered 2 to the live count, which is 0.
  await vm.removeNotification(entry)
  await flushPromises()
  expect(vm.unread).toBe(0)
})

test('what comes while the empty list lies in the background shows when the member is back', async () => {
  const entry = { id: 1, message: 'Your results are in' }
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ get, inBackground: () => ({ get, put }) } as never)
  get.mockResolvedValueOnce([]).mockResolvedValue([entry])
  put.mockResolvedValue(counts(0))
  const vm = effectScope().run(() => NotificationsCtrl(Orvia.services))!
  const page = mount(LoadState, { props: { of: vm.page }, slots: { default: 'a list', empty: 'nothing' } })
  await flushPromises()
  expect(page.text()).toBe('nothing')
  // Plays the member's return: the list is loaded again and written into `vm.page`, so the empty
  // text gives way.
  document.dispatchEvent(new Event('visibilitychange'))
  await flushPromises()
  expect(page.text()).toBe('a list')
})
