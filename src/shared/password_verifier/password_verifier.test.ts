import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { useForm } from '../forms/useForm'
import { acceptsPassword, passwordRules } from './passwordRules'
import PasswordVerifier from './password_verifier.vue'

test.each([
  ['Abcdefg1!', []],
  ['abcdefg1!', ['uppercase']],
  ['Abcdefg1a', ['special']],
  ['Abcdefg1-', ['special']],
  ['Äbcdefg1!', ['uppercase']],
  [`Ab1!${'c'.repeat(27)}`, ['minlength']],
  ['', ['minlength', 'uppercase', 'lowercase', 'number', 'special']],
])('"%s" fails %j', (password, failed) => {
  expect(passwordRules.filter(({ pattern }) => !pattern.test(password)).map(({ id }) => id)).toEqual(failed)
  expect(new RegExp(OV_CONSTANTS.regexPatterns.password).test(password)).toBe(!failed.length)
})

const genericInfoModal = vi.fn()
const validateCommonPassword = vi.fn((_: { password: string }, _params?: object) => Promise.resolve())
Orvia.service('accountsService', () => ({ validateCommonPassword }) as never)
Orvia.service('commonUtils', () => ({
  genericInfoModal, encryptDataInRSA: (text: string) => Promise.resolve(text),
  getExpectedExceptionStatusCodes: () => [503, -1],
}) as never)
const refusal = (status: number) => new ApiError(status, { status, data: {}, config: { url: '', method: 'POST', params: {} } })
afterEach(() => { vi.useRealTimers(); vi.clearAllMocks() })

async function show() {
  vi.useFakeTimers()
  const page = mount(PasswordVerifier, {
    props: { isCommon: true, 'onUpdate:isCommon': (isCommon: boolean) => { void page.setProps({ isCommon }) } },
    global: { mocks: { $t: (text: string) => text }, stubs: ['preloader-small'] },
  })
  const type = async (password: string, pause = 500) => {
    await page.setProps({ password })
    await vi.advanceTimersByTimeAsync(pause)
    await flushPromises()
    return page.props('isCommon')
  }
  return { type }
}

test('only a pause in typing asks the server, and only for a password of the right length', async () => {
  const { type } = await show()
  await type('Abcdefg1', 300)
  expect(await type('Abcdefg1!')).toBe(false)
  expect(await type('Abc')).toBe(true)
  expect(await type('')).toBe(true)
  expect(validateCommonPassword.mock.calls).toEqual([[{ password: 'Abcdefg1!' }, {}]])
})

test('a late answer says nothing about a newer password', async () => {
  const { type } = await show()
  let answer = () => {}
  validateCommonPassword.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  await type('Slow0ne!')
  validateCommonPassword.mockRejectedValueOnce(refusal(400))
  expect(await type('Passw0rd!')).toBe(true)
  answer()
  expect(await type('Passw0rd!')).toBe(true)
  expect(genericInfoModal).not.toHaveBeenCalled()
})

test.each([
  [400, 0, true], [503, 0, false], [500, 1, false],
])('a check that fails with %i opens %i dialogs, and is made again until the server can tell', async (status, dialogs, isCommon) => {
  const { type } = await show()
  validateCommonPassword.mockRejectedValueOnce(refusal(status))
  expect(await type('Abcdefg1!')).toBe(true)
  expect(await type('Abcdefg1!', 20_000)).toBe(isCommon)
  expect(genericInfoModal).toHaveBeenCalledTimes(dialogs)
  // During an overload only the first failure is reported.
  expect(validateCommonPassword.mock.calls.map(([, params]) => params)).toEqual(status === 400 ? [{}] : [{}, { ignore_error: true }])
})

test.each([[0, true], [1, false]])('with %i changes of the form during a late check, a good password is sent: %s', async (changes, isSent) => {
  const form = useForm()
  validateCommonPassword.mockImplementationOnce(async () => { form.lateChanges += changes })
  expect(await acceptsPassword({ form, isCommonPassword: true }, 'Abcdefg1!')).toBe(isSent)
})
