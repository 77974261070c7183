/*
 * Checks what happens when a member returns from an insurer's sign-in page, for
 * MedicalRecordTransferCtrl, which gets a code, and CoffeePageCtrl, which gets a payor and a
 * status. The real insurancePayorsService remembers the sign-in between beginSignIn and the
 * return, and only the calls to the platform are mocked. Most tests therefore begin a sign-in,
 * create the controller as the page would, flush the promises and look at the outcome.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { Sending } from '@/core/sending/sending'
import { forgetMember } from '@/core/storage/forgetWithMember'
import '@/modules/settings/insurance/insurancePayorsService'
import { CoffeePageCtrl } from './CoffeePageCtrl'
import { MedicalRecordTransferCtrl } from './MedicalRecordTransferCtrl'

const STATE = JSON.stringify({ payor_slug: 'linden', nonce: 'n-1' })
const { insurancePayorsService } = Orvia.services
const getMedicalClaims = vi.fn(async () => ({}))
const createOAuthConnection = vi.spyOn(insurancePayorsService, 'createOAuthConnection').mockResolvedValue({} as never)
const services = {
  commonUtils: Orvia.services.commonUtils, insurancePayorsService,
  claimsFinancialsService: { getMedicalClaims }, profileService: { refreshProfileCache: async () => {} },
} as never
// clearAllMocks forgets the calls but keeps the resolved values set above. The storage is emptied
// so that no sign-in begun in one test counts in the next.
beforeEach(() => { vi.clearAllMocks(); sessionStorage.clear() })

test('an insurer\'s code counts once, and only where the member was sent to sign in', async () => {
  const comeBack = async () => {
    const vm = MedicalRecordTransferCtrl(services, { params: { code: '5', state: encodeURIComponent(STATE) } })
    await flushPromises()
    return [vm.isConnected, !!vm.error]
  }
  // No sign-in has begun yet, so the code is refused and the claims are not requested.
  expect(await comeBack()).toEqual([false, true])
  insurancePayorsService.beginSignIn(STATE)
  // One beginSignIn covers one return: the first connects, the second gets the error. Over all
  // three returns the claims are requested once.
  expect([await comeBack(), await comeBack()]).toEqual([[true, false], [false, true]])
  expect(getMedicalClaims).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ payor_slug: 'linden', nonce: 'n-1' }))
})

test('whoever has signed in can try again when the code doesn\'t get through, and hears nothing of one that has served', async () => {
  const fail = (status: number, data: object) => getMedicalClaims.mockRejectedValueOnce(
    new ApiError(status, { status, data, config: { url: '', method: 'POST', params: {} } }))
  insurancePayorsService.beginSignIn(STATE)
  // Each fail() covers just the next request. The 500 leaves a message, the 400 with invalid_grant
  // leaves none but doesn't connect either, and the third request falls back to the mock's normal
  // answer and connects.
  fail(500, {})
  const vm = MedicalRecordTransferCtrl(services, { params: { code: '6', state: STATE } })
  await flushPromises()
  expect(String(vm.transferring!.failure)).toContain('An error occurred')
  fail(400, { data: { error: 'invalid_grant' } })
  await vm.transferring!.again()
  expect([vm.transferring!.failure, vm.isConnected]).toEqual([undefined, false])
  await vm.transferring!.again()
  expect(vm.isConnected).toBe(true)
})

test('a hub connects the insurer for which the member was sent there, once', () => {
  const comeBack = (payor: string) => !!CoffeePageCtrl(services, { params: { payor, status_code: 'success' } })
  insurancePayorsService.beginSignIn('75')
  // The return for 74 doesn't match the sign-in for 75 and creates nothing, yet it doesn't use up
  // that sign-in: 75 still connects afterwards, and only once.
  expect([comeBack('74'), comeBack('75'), comeBack('75')]).toEqual([false, true, false])
  expect(createOAuthConnection).toHaveBeenCalledExactlyOnceWith(75)
})

// The first request fails with the given status and its message has to show. The retry then
// succeeds, clears the message and sends the same payor again, hence two calls with 75.
test.each([[500, 'trouble connecting'], [503, 'trouble connecting'], [-1, 'not sure']])('nobody reads that claims are coming before the platform knows of the connection (%i)', async (status, text) => {
  createOAuthConnection.mockRejectedValueOnce(new ApiError(status, { status, data: {}, config: { url: '', method: 'POST', params: {} } }))
  insurancePayorsService.beginSignIn('75')
  const { connecting } = CoffeePageCtrl(services, { params: { payor: '75', status_code: 'success' } }) as { connecting: Sending }
  await flushPromises()
  expect(connecting.failure).toContain(text)
  // Right after a lost answer `sending` ignores another tap, so let a second pass.
  vi.setSystemTime(Date.now() + 1_000)
  await connecting.again()
  expect([connecting.failure, createOAuthConnection.mock.calls]).toEqual([undefined, [[75], [75]]])
})

test.each([['the same member', 'ada', true], ['somebody else', 'ben', false]])(
  'a code counts after the session has ended at the insurer\'s page and %s has signed in (%s: %s)', async (_, uuid, counts) => {
    const { appStorage } = Orvia.services
    appStorage.set('user_info', { uuid: 'ada' })
    insurancePayorsService.beginSignIn(STATE)
    // The session ends between leaving for the insurer and coming back. The begun sign-in has to
    // outlast this, but only for the uuid that started it: ada connects, ben doesn't.
    forgetMember('expiry')
    appStorage.set('user_info', { uuid })
    const vm = MedicalRecordTransferCtrl(services, { params: { code: '5', state: STATE } })
    await flushPromises()
    expect(vm.isConnected).toBe(counts)
  })

test('an answer that doesn\'t get through is still there when the page opens anew, and no longer once it has', async () => {
  const failed = (status: number) => new ApiError(status, { status, data: {}, config: { url: '', method: 'POST', params: {} } })
  getMedicalClaims.mockRejectedValueOnce(failed(401))
  insurancePayorsService.beginSignIn(STATE)
  const open = async (params: Record<string, string>) => {
    const vm = MedicalRecordTransferCtrl(services, { params })
    await flushPromises()
    return vm.isConnected
  }
  // The first opening brings the code and fails with 401. The second has no parameters and
  // connects with the answer kept from the first, and the third finds nothing left to send.
  expect([await open({ code: '5', state: STATE }), await open({}), await open({})]).toEqual([false, true, false])

  createOAuthConnection.mockRejectedValueOnce(failed(401))
  insurancePayorsService.beginSignIn('75')
  const comeBack = async () => {
    const vm = CoffeePageCtrl(services, { params: { payor: '75', status_code: 'success' } })
    await flushPromises()
    // Tells whether there is a controller at all, not whether the connection worked. That is why
    // the first return counts as true although its request fails with 401.
    return !!vm
  }
  expect([await comeBack(), await comeBack(), await comeBack()]).toEqual([true, true, false])
  // The answer was lost, so it may have worked: another try could connect twice.
  createOAuthConnection.mockRejectedValueOnce(failed(504))
  insurancePayorsService.beginSignIn('75')
  // After the 504 the sign-in counts as used, so the second return gets no controller, unlike
  // after the 401 above.
  expect([await comeBack(), await comeBack()]).toEqual([true, false])
})
