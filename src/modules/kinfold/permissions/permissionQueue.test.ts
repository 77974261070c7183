import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/core/storage/appStorage'
import { forgetMember } from '@/core/storage/forgetWithMember'
import { sendPermissionUpdate, takeBackPermissionUpdate, updatePermissionsQueue } from './permissionQueue'

const updatePermissions = vi.fn((_body: object, _id: number) => Promise.resolve())
const updateKinfoldInvite = vi.fn((_body: object, _id: number) => Promise.resolve())
const getKinfoldMemberProfile = vi.fn()
Orvia.service('kinfoldService', () => ({ getKinfoldMemberProfile, updatePermissions, updateKinfoldInvite }) as never)
const rights = (permission: number) => ({ permissions: { 14: permission }, sensitive_data_access: 0 })
const cora = { kinfoldId: 101 }
const dan = { kinfoldId: 102 }

beforeEach(() => { vi.useFakeTimers(); Orvia.services.appStorage.set('auth_token', 'owner') })
afterEach(async () => { await vi.runAllTimersAsync(); vi.useRealTimers(); vi.clearAllMocks() })

test('quick changes go out once, to the person they were made for', async () => {
  void updatePermissionsQueue(cora, rights(1))
  void updatePermissionsQueue(dan, rights(1))
  void updatePermissionsQueue(cora, rights(2))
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
  const failed = expect(updatePermissionsQueue(cora, rights(1))).rejects.toThrow('refused')
  await vi.advanceTimersByTimeAsync(1_000)
  expect(updatePermissions).toHaveBeenCalledOnce()
  answer()
  await vi.runAllTimersAsync()
  expect(updatePermissions).toHaveBeenCalledTimes(2)
  await failed
})

test('what is taken back is never sent, and a failure is told only where no newer change brings the rights along', async () => {
  const taken = updatePermissionsQueue(cora, rights(2))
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
  expect([await refused, await newer]).toEqual([undefined, rights(1)])
})

test('what waits goes out before the page may go or the member signs out, and never in another session', async () => {
  void updatePermissionsQueue(cora, rights(2))
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  isHidden.mockRestore()
  expect(updatePermissions.mock.calls).toEqual([[rights(2), 101]])
  updatePermissions.mockClear()

  void updatePermissionsQueue(cora, rights(1))
  forgetMember('sign-out')
  expect(updatePermissions).toHaveBeenCalledOnce()

  void updatePermissionsQueue(cora, rights(2))
  Orvia.services.appStorage.set('auth_token', 'somebody else')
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
  expect([read.mock.calls.length, updatePermissions.mock.calls.length]).toEqual([0, 1])
  answer()
  await vi.runAllTimersAsync()
  expect(updatePermissions).toHaveBeenLastCalledWith(rights(2), 101)
  expect(read).toHaveBeenCalledOnce()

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

test.each([
  ['counts when the platform has it', rights(2), rights(2)],
  ['has failed when the platform has the rights of before', rights(1), 'lost'],
])('a change whose answers got lost %s', async (_, known, expected) => {
  updatePermissions.mockRejectedValueOnce({ status: 504 }).mockRejectedValueOnce({ status: 504 })
  getKinfoldMemberProfile.mockResolvedValueOnce(known)
  const saved = updatePermissionsQueue(cora, rights(2)).catch(() => 'lost')
  await vi.runAllTimersAsync()
  expect(await saved).toEqual(expected)
})
