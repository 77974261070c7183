import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '../orvia'
import { ApiError } from '../rest/client'
import { usePreference } from './usePreference'

Orvia.service('commonUtils', () => ({ captureException: vi.fn(), getExpectedExceptionStatusCodes: () => [] }) as never)

test('of quick changes only what the server accepted stays', async () => {
  const answers: { resolve(): void, reject(error: Error): void }[] = []
  const save = vi.fn((_: boolean) => new Promise<void>((resolve, reject) => { answers.push({ resolve, reject }) }))
  const refused = vi.fn()
  const preference = usePreference(save, refused)
  preference.load(true)

  void preference.change(false)
  void preference.change(true)
  void preference.change(false)
  expect(save.mock.calls).toEqual([[false]])
  answers[0]!.resolve()
  await flushPromises()
  expect(save).toHaveBeenCalledOnce()

  void preference.change(true)
  void preference.change(false)
  void preference.change(true)
  answers[1]!.reject(new Error('refused'))
  await flushPromises()
  expect(preference.isOn).toBe(false)
  expect(refused).toHaveBeenCalledOnce()
})

test('a change whose answer is lost goes out again, for nobody can see in the switch whether it worked', async () => {
  const lost = new ApiError(0, { status: 0, data: null, config: { url: '', method: 'PUT', params: {} } })
  const save = vi.fn<(isOn: boolean) => Promise<void>>().mockRejectedValueOnce(lost).mockResolvedValue()
  const preference = usePreference(save, () => 'refused')
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const changed = preference.change(true)
  await flushPromises()
  // A page that closes runs no timers.
  expect(save).toHaveBeenCalledOnce()
  vi.runAllTimers()
  vi.useRealTimers()
  await changed
  expect(save.mock.calls).toEqual([[true], [true]])
  expect(preference).toMatchObject({ isOn: true, saving: { failure: undefined } })
})
