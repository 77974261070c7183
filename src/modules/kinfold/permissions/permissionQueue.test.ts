/*
 * Tests the queue that holds permission changes for a moment before it sends them, using fake
 * timers and a mocked Kinfold service. A newer change for the same target replaces the waiting
 * one, and what goes out is merged with the rights that the platform reports just before. Further
 * tests cover failures, lost answers, and changes that must go out when the page is hidden or the
 * session ends. The queue's module is shared by the tests, so nothing may be left waiting between
 * them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/core/storage/appStorage'
import { forgetMember } from '@/core/storage/forgetWithMember'
import { FULL_ACCESS } from './grants'
import { sendPermissionUpdate, takeBackPermissionUpdate, updatePermissionsQueue as save } from './permissionQueue'
import type { KinfoldPermissionUpdate, PermissionTarget } from './permissionQueue'

/**
 * The unused parameters give `mock.calls` its type: pairs of body and id.
 */
const updatePermissions = vi.fn((_body: object, _id: number) => Promise.resolve())
const updateKinfoldInvite = vi.fn((_body: object, _id: number) => Promise.resolve())
const getKinfoldMemberProfile = vi.fn<() => Promise<object>>()
const kinfoldInviteProfile = async () => ({})
Orvia.service('kinfoldService', () => ({ getKinfoldMemberProfile, kinfoldInviteProfile, updatePermissions, updateKinfoldInvite }) as never)
const rights = (permission: number) => ({ permissions: { 14: permission }, sensitive_data_access: 0 })
const cora = { kinfoldId: 101 }
const dan = { kinfoldId: 102 }
const nothing = { permissions: {}, sensitive_data_access: 0 }
/**
 * Starts from no rights and no known sections. Tests in which the earlier rights matter call
 * `save` directly.
 */
const updatePermissionsQueue = (target: PermissionTarget, update: KinfoldPermissionUpdate) =>
  save(target, update, { sections: [], rights: [nothing] })

// The token marks the session in which a change is made. A later test replaces it to show that a
// waiting change doesn't cross over.
beforeEach(() => { vi.useFakeTimers(); getKinfoldMemberProfile.mockReset().mockResolvedValue({}); Orvia.services.appStorage.set('auth_token', 'owner') })
// The timers must run out while they are still fake; otherwise a waiting change would reach into
// the next test.
afterEach(async () => { await vi.runAllTimersAsync(); vi.useRealTimers(); vi.clearAllMocks() })

test('quick changes go out once, to the person they were made for', async () => {
  void updatePermissionsQueue(cora, rights(1))
  void updatePermissionsQueue(dan, rights(1))
  void updatePermissionsQueue(cora, rights(2))
  // The same number as Cora's id, but for an invitation. It must neither replace her change nor be
  // replaced by it.
  void updatePermissionsQueue({ inviteId: 101 }, rights(1))
  await vi.advanceTimersByTimeAsync(1_000)
  expect(updatePermissions.mock.calls).toEqual([[rights(2), 101], [rights(1), 102]])
  expect(updateKinfoldInvite.mock.calls).toEqual([[rights(1), 101]])
})

test('a newer change waits for the one before, and whoever made it hears of a failure', async () => {
  let answer = () => {}
  updatePermissions.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  void updatePermissionsQueue(cora, rights(2))
  await vi.advanceTimersByTimeAsync(1_000)
  updatePermissions.mockRejectedValueOnce(new Error('refused'))
  // The expectation is attached at once and awaited at the end. Otherwise the rejection would come
  // up while the timers run, with nobody handling it.
  const failed = expect(updatePermissionsQueue(cora, rights(1))).rejects.toThrow('refused')
  await vi.advanceTimersByTimeAsync(1_000)
  // The second change has waited its second by now, but the first request is still open, so it is
  // held back.
  expect(updatePermissions).toHaveBeenCalledOnce()
  answer()
  await vi.runAllTimersAsync()
  expect(updatePermissions).toHaveBeenCalledTimes(2)
  await failed
})

test('what is taken back is never sent, and a failure is told only where no newer change brings the rights along', async () => {
  const taken = updatePermissionsQueue(cora, rights(2))
  // True for Cora, whose change is still waiting, and false for Dan, who has none. The promise of
  // the change taken back resolves with undefined, so its caller isn't left hanging.
  expect([takeBackPermissionUpdate(cora), takeBackPermissionUpdate(dan)]).toEqual([true, false])
  await vi.advanceTimersByTimeAsync(2_000)
  expect([await taken, updatePermissions.mock.calls.length]).toEqual([undefined, 0])

  let refuse = (_: Error) => {}
  updatePermissions.mockReturnValueOnce(new Promise((_, reject) => { refuse = reject }))
  const refused = updatePermissionsQueue(cora, rights(2))
  await vi.advanceTimersByTimeAsync(1_000)
  const newer = updatePermissionsQueue(cora, rights(1))
  refuse(new Error('refused'))
  await vi.advanceTimersByTimeAsync(1_000)
  // The refused change resolves quietly, because the newer one carries the full rights and reports
  // its own outcome.
  expect([await refused, await newer]).toEqual([undefined, rights(1)])
})

test('whoever goes on from rights that are on their way hears when they weren\'t saved', async () => {
  let refuse = (_: Error) => {}
  updatePermissions.mockReturnValueOnce(new Promise((_, reject) => { refuse = reject }))
  // This caller ignores the failure. `sendPermissionUpdate` must still pass it on to whoever waits
  // for the same request.
  updatePermissionsQueue(cora, rights(2)).catch(() => {})
  await vi.advanceTimersByTimeAsync(1_000)
  const going = expect(sendPermissionUpdate(cora)).rejects.toThrow('refused')
  refuse(new Error('refused'))
  await going
})

test('what waits goes out before the page may go or the member signs out, and never in another session', async () => {
  void updatePermissionsQueue(cora, rights(2))
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  isHidden.mockRestore()
  // No timer has run and nothing was awaited since the event: the request must start within the
  // event handler, as a hidden page may not get another turn.
  expect(updatePermissions.mock.calls).toEqual([[rights(2), 101]])
  updatePermissions.mockClear()

  void updatePermissionsQueue(cora, rights(1))
  forgetMember('sign-out')
  expect(updatePermissions).toHaveBeenCalledOnce()

  void updatePermissionsQueue(cora, rights(2))
  Orvia.services.appStorage.set('auth_token', 'somebody else')
  // The change was made under the token "owner", so it is dropped under the new one, and the call
  // still resolves.
  await sendPermissionUpdate(cora)
  expect(updatePermissions).toHaveBeenCalledOnce()
})

test('whoever reads rights waits for those on their way, and an answer that the last session lost holds up nothing', async () => {
  let answer = () => {}
  updatePermissions.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  void updatePermissionsQueue(cora, rights(1))
  await vi.advanceTimersByTimeAsync(1_000)
  void updatePermissionsQueue(cora, rights(2))
  const read = vi.fn()
  void sendPermissionUpdate(cora).then(read)
  await vi.advanceTimersByTimeAsync(2_000)
  // Two seconds later the first request is still open, so the second hasn't gone out and the
  // reader is still waiting.
  expect([read.mock.calls.length, updatePermissions.mock.calls.length]).toEqual([0, 1])
  answer()
  await vi.runAllTimersAsync()
  expect(updatePermissions).toHaveBeenLastCalledWith(rights(2), 101)
  expect(read).toHaveBeenCalledOnce()

  // This request never gets an answer. Ending the session must still send the change behind it,
  // and the next session must not wait for it.
  updatePermissions.mockReturnValueOnce(new Promise(() => {}))
  void updatePermissionsQueue(cora, rights(1))
  await vi.advanceTimersByTimeAsync(1_000)
  void updatePermissionsQueue(cora, rights(2))
  forgetMember('switch')
  expect(updatePermissions, 'the last change goes out with the session').toHaveBeenLastCalledWith(rights(2), 101)
  void updatePermissionsQueue(cora, rights(1))
  await vi.advanceTimersByTimeAsync(1_000)
  expect(updatePermissions).toHaveBeenLastCalledWith(rights(1), 101)
})

const LABS = 2
const MEDICINES = 14
const sections = [FULL_ACCESS, LABS, MEDICINES].map((id) => ({ id, display_text: '' }))

// The columns are the rights before, the newest ones on the platform, the ones chosen here, and
// what is sent. In the second case only Medicines changed here, from nothing to 1. The platform's
// Full Access of 2 is therefore spelled out as 2 for both sections, and Medicines then becomes 1.
test.each([
  ['a section that was taken away elsewhere stays away', { [LABS]: 1 }, {}, { [LABS]: 1, [MEDICINES]: 1 }, { [MEDICINES]: 1 }],
  ['full access was given elsewhere', {}, { [FULL_ACCESS]: 2 }, { [MEDICINES]: 1 }, { [LABS]: 2, [MEDICINES]: 1 }],
  ['full access is given here', { [LABS]: 1 }, {}, { [FULL_ACCESS]: 2 }, { [FULL_ACCESS]: 2 }],
  ['one is taken out of full access', { [FULL_ACCESS]: 2 }, { [FULL_ACCESS]: 2 }, { [LABS]: 2 }, { [LABS]: 2 }],
])('%s', async (_, before, newest, now, sent) => {
  getKinfoldMemberProfile.mockResolvedValue({ permissions: newest })
  const saved = save(cora, { ...nothing, permissions: now }, { sections, rights: [{ ...nothing, permissions: before }] })
  await vi.runAllTimersAsync()
  expect([await saved, updatePermissions.mock.lastCall]).toEqual([{ ...nothing, permissions: sent }, [{ ...nothing, permissions: sent }, 101]])
})

test.each([
  ['after a moment', () => vi.runAllTimersAsync()],
  ['as it is sent anew', () => sendPermissionUpdate({ inviteId: 201 })],
])('an invitation of somebody who has an account keeps the rights that their own record shows, %s', async (_, goOn) => {
  const before = { ...nothing, permissions: { [LABS]: 1 } }
  getKinfoldMemberProfile.mockResolvedValue(before)
  // The change is sent to the invitation, but the newest rights are read by `kinfoldId`. The
  // invitation's own profile is empty here, so reading that one would make Labs look taken away
  // elsewhere and drop it.
  void save({ inviteId: 201, kinfoldId: 108 }, { ...nothing, permissions: { [LABS]: 1, [MEDICINES]: 2 } }, { sections, rights: [before] })
  await goOn()
  expect(updateKinfoldInvite.mock.calls).toEqual([[{ ...nothing, permissions: { [LABS]: 1, [MEDICINES]: 2 } }, 201]])
})

test('a right that is given and at once taken back is gone, however slow the first answer', async () => {
  const before = { sections, rights: [nothing] }
  let answer = () => {}
  // The profile shows the new rights only once the answer arrives, as with a slow platform.
  updatePermissions.mockImplementationOnce((given) => new Promise((arrive) => {
    answer = () => { getKinfoldMemberProfile.mockResolvedValue(given); arrive() }
  }))
  void save(cora, rights(1), before)
  await vi.advanceTimersByTimeAsync(1_000)
  // Compared with `before`, this changes nothing. It must still go out, because the first change
  // has given the right in the meantime.
  void save(cora, nothing, before)
  await vi.advanceTimersByTimeAsync(1_000)
  answer()
  await vi.runAllTimersAsync()
  expect(updatePermissions.mock.calls).toEqual([[rights(1), 101], [nothing, 101]])
})

test.each([
  ['is still out when the page goes', false],
  ['is cut off by the page that goes', true],
])('a change whose look %s is sent without it, once', async (_, isCutOff) => {
  let cutOff = (_: Error) => {}
  getKinfoldMemberProfile.mockReturnValue(new Promise((arrive, reject) => {
    // The look at the newest rights takes five seconds, so after two it is still open and the
    // change hasn't been sent.
    setTimeout(arrive, 5_000, {})
    cutOff = reject
  }))
  void updatePermissionsQueue(cora, rights(1))
  await vi.advanceTimersByTimeAsync(2_000)
  if (isCutOff) cutOff(new Error('cut off'))
  // Lets a rejection pass through several promise steps without moving the fake clock.
  for (let step = 0; step < 9; step++) await Promise.resolve()
  forgetMember('sign-out')
  expect(updatePermissions.mock.calls).toEqual([[rights(1), 101]])
  // The late answer to the look must not send the change a second time.
  await vi.runAllTimersAsync()
  expect(updatePermissions).toHaveBeenCalledOnce()
})

test.each([
  ['counts when the platform has it', rights(2), rights(2)],
  ['has failed when the platform has the rights of before', rights(1), 'lost'],
])('a change whose answers got lost %s', async (_, known, expected) => {
  // Status 504 means that a gateway got no answer in time, so the change may or may not have been
  // saved. Both attempts end like this.
  updatePermissions.mockRejectedValueOnce({ status: 504 }).mockRejectedValueOnce({ status: 504 })
  // The first look comes before sending and finds nothing. The second decides: with `rights(2)` on
  // the platform the change counts as saved, with `rights(1)` it has failed.
  getKinfoldMemberProfile.mockResolvedValueOnce({}).mockResolvedValueOnce(known)
  const saved = updatePermissionsQueue(cora, rights(2)).catch(() => 'lost')
  await vi.runAllTimersAsync()
  expect(await saved).toEqual(expected)
})
