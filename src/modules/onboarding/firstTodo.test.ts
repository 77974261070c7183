/*
 * Checks the wrapper that congratulates members on their first to-do. Stubs stand in for the
 * settings: `before` gives the flag as it was before the operation, and `refresh` gives it
 * afterwards. Each test runs a wrapped operation through `run`, then looks at the toasts, the
 * error reports and the to-do count.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { checkForFirstOnboardingToDoCompleted } from './firstTodo'

const { ADD_PROVIDER, SET_KINFOLD_PERMISSIONS } = OV_CONSTANTS.ONBOARDING_TODOS
const captureException = vi.fn()
const updateNotificationTodoCount = vi.fn()
const toasts: unknown[] = []
const settled = (done: boolean) => Promise.resolve({ member_info: { is_first_onboarding_todo_completed: done } })
/**
 * Called through an arrow function in the stub below, so a test can swap it after the service is
 * registered.
 */
let before: () => Promise<unknown>
const refresh = vi.fn(() => settled(true))

Orvia.service('commonUtils', () => ({ captureException, updateNotificationTodoCount }) as never)
Orvia.service('dynamicSettingsService', () => ({
  memberDynamicSettings: () => before(), refreshMemberDynamicSettingsCache: refresh,
}) as never)
Orvia.rootScope.notification = { next: (message) => { toasts.push(message) } }

beforeEach(() => {
  // The usual case: no to-do was completed before, and `refresh` says that one is now.
  before = () => settled(false)
  toasts.length = 0
  vi.clearAllMocks()
  Object.assign(Orvia.rootScope, { kinfold_term: 'Circle', memberPermissions: { points_permission: true } })
})

type Operation = (card: string, id: number) => Promise<string>

/**
 * Runs the wrapped operation and returns its result, or the error it rejects with, so that tests
 * can compare either.
 */
async function run(todo: string, operation = vi.fn<Operation>(() => Promise.resolve('saved')), counts?: () => boolean) {
  const wrapped = checkForFirstOnboardingToDoCompleted(todo, operation, undefined, counts)
  const outcome = await wrapped('a card', 7).catch((error: unknown) => error)
  // The wrapper must pass the arguments on unchanged and call the operation once, whatever the
  // settings say.
  expect(operation).toHaveBeenCalledExactlyOnceWith('a card', 7)
  // The toast comes after the result has been returned, so the remaining promises must settle
  // before a test looks for it.
  await flushPromises()
  return outcome
}

test('the first to-do of all earns a toast with its points', async () => {
  expect(await run(SET_KINFOLD_PERMISSIONS.id)).toBe('saved')
  expect(toasts).toEqual([{
    type: 'todo', image: OV_CONSTANTS.images.kinfold, heading: 'You’ve added to your Circle!',
    body: 'You just earned 50 points!',
  }])

  // Without the permission for points the toast still appears, but its body is empty. This to-do
  // has no toast of its own, so it gets the general heading.
  Orvia.rootScope.memberPermissions = { points_permission: false }
  await run(ADD_PROVIDER.id)
  expect(toasts[1]).toMatchObject({ heading: 'You completed your first to-do!', body: '' })
})

test('without a first to-do there is none, and the operation runs all the same', async () => {
  // Four reasons for no toast follow: an earlier to-do, settings that fail, settings that never
  // arrive, and a call that doesn't count.
  before = () => settled(true)
  expect(await run(ADD_PROVIDER.id)).toBe('saved')
  before = () => Promise.reject(new Error('no settings'))
  expect(await run(ADD_PROVIDER.id)).toBe('saved')
  before = () => new Promise(() => {})
  expect(await run(ADD_PROVIDER.id)).toBe('saved')
  before = () => settled(false)
  expect(await run(ADD_PROVIDER.id, undefined, () => false)).toBe('saved')
  const refused = new Error('refused')
  // The operation's own error must reach the caller as the same object, not wrapped or swallowed.
  expect(await run(ADD_PROVIDER.id, vi.fn<Operation>(() => Promise.reject(refused)))).toBe(refused)
  // In none of these cases are the settings even fetched again.
  expect([refresh.mock.calls, toasts]).toEqual([[], []])
})

test('what waits for the member is counted anew, though the settings can\'t be read any more', async () => {
  // The second reading fails after the operation has succeeded, which must not keep the count from
  // being updated.
  refresh.mockRejectedValueOnce(new Error('no settings'))
  await run(ADD_PROVIDER.id)
  expect(updateNotificationTodoCount).toHaveBeenCalledOnce()
})

test('a platform that does not count the to-do is reported, and the caller does not wait for its answer', async () => {
  // The flag is still false after the operation, so there is a report in place of the toast.
  refresh.mockReturnValueOnce(settled(false))
  expect(await run(ADD_PROVIDER.id)).toBe('saved')
  expect(toasts).toEqual([])
  expect(captureException).toHaveBeenCalledOnce()

  // This answer never comes. If the wrapper waited for it, the test would time out.
  refresh.mockReturnValueOnce(new Promise(() => {}))
  expect(await run(ADD_PROVIDER.id)).toBe('saved')
})
