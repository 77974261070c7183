/*
 * Covers settings dialogs whose request gets no answer or a refusal. The tests put spies on the
 * shared `Orvia.services`, run a dialog's controller with `runController`, and look at what it
 * does next: close, count the change as done, or tell of a failure. After a lost answer the
 * outcome hangs on a second call, `get2FAStatus` or `validatePassword`, so the tables vary what
 * that call says.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/core/native/touchIdService'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import '@/services'
import '@/modules/kinfold/kinfoldService'
import '@/modules/login/reset_password/resetPasswordService'
import '../insurance/payorService'
import '../privacy_security/twoFactorAuthService'
import { ChangePassowrdModalCtrl } from './ChangePassowrdModalCtrl'
import { Intro2FAPromptModalCtrl } from './Intro2FAPromptModalCtrl'
import { VerificationCodeModalCtrl } from './VerificationCodeModalCtrl'

const { commonUtils, emailStoreService, kinfoldService, resetPasswordService, touchIdService, twoFactorAuthService } = Orvia.services
/**
 * Status -1 plays the request whose answer got lost; 400 and 401 are answers that did arrive and
 * refuse.
 */
const failed = (status: number) => new ApiError(status, { status, data: {}, config: { url: '', method: 'POST', params: {} } })
vi.spyOn(Orvia.services.throttle, 'countFailedStatus').mockImplementation(() => {})
vi.spyOn(router.stateService, 'reload').mockResolvedValue({} as never)

// The columns after the name are `isSMSCode`, `is2FADisable`, the status that the platform
// reports, and whether the dialog may close. In the second row the member confirms a code from the
// app while the status says SMS, so `True` alone proves nothing and the dialog stays.
test.each([
  ['on by message', true, false, { status: 'True', two_factor_auth_type: 'SMS' }, true],
  ['still by message, not by app', false, false, { status: 'True', two_factor_auth_type: 'SMS' }, false],
  ['off', true, true, { status: 'False' }, true],
  ['still on', true, true, { status: 'True' }, false],
])('a code whose answer got lost is not asked for again once the second step is %s', async (_, isSMSCode, is2FADisable, status, isDone) => {
  const change = is2FADisable ? 'verifyDisableTwoFactorAuth' : 'verifyTwoFactorAuth'
  vi.spyOn(twoFactorAuthService, change).mockRejectedValue(failed(-1))
  vi.spyOn(twoFactorAuthService, 'get2FAStatus').mockResolvedValue(status)
  const dismiss = vi.fn()
  const { vm } = runController(VerificationCodeModalCtrl, {
    params: {}, authenticationData: { isSMSCode, is2FADisable, otpGenerationError: false }, modalInstance: { dismiss },
  })
  await (vm as VerificationCodeModalCtrl).submit()
  expect(dismiss).toHaveBeenCalledTimes(isDone ? 1 : 0)
})

/**
 * `send` fills in the form, confirms it, and then presses the first button of the info dialog.
 * `confirmed` has no value until `confirm()` has opened that dialog, so the order of the two
 * awaits matters.
 */
function openNewPassword() {
  let confirmed!: () => Promise<void>
  vi.spyOn(commonUtils, 'genericInfoModal').mockImplementation(({ buttons }) => { confirmed = buttons![0]!.onClick as typeof confirmed })
  const { scope, vm } = runController(ChangePassowrdModalCtrl, { params: {}, hasCredentials: () => false, modalInstance: {} })
  const form = vm as ChangePassowrdModalCtrl
  async function send(newPassword = 'new') {
    // The current password is typed as 'old' on every send, even after a first new password. The
    // test with two passwords depends on that.
    Object.assign(form, { isCommonPassword: false, currentPassword: 'old', newPassword })
    await form.confirm()
    await confirmed()
  }
  return { form, scope, send }
}

// The columns after the name are how `validatePassword` refuses the new password (undefined
// accepts it), whether the change counts, and whether the account is the member's own.
test.each([
  ['is the new one', undefined, true, true], ['is the old one', failed(400), false, true],
  ['has ended the session', failed(401), true, true],
  // A helper changes a relative's password. The e-mail address remembered for sign-in is the helper's own, so it isn't forgotten.
  ['is the new one of a relative', undefined, true, false],
])(
  'a new password whose answer got lost counts when it %s', async (_, refusal, isChanged, isOwn) => {
    vi.spyOn(kinfoldService, 'isOriginalUser').mockReturnValue(isOwn)
    vi.spyOn(resetPasswordService, 'updatePassword').mockRejectedValue(failed(-1))
    vi.spyOn(touchIdService, 'validatePassword').mockImplementation(() => refusal ? Promise.reject(refusal) : Promise.resolve())
    // The spy is shared by the rows, so calls from an earlier row have to be dropped before
    // counting.
    const forget = vi.spyOn(emailStoreService, 'removeEmail').mockClear().mockResolvedValue()
    const { form, scope, send } = openNewPassword()
    await send()
    // For the relative's row this is [true, 0]: the change counts, but no address is forgotten.
    expect([form.resetSuccess, forget.mock.calls.length]).toEqual([isChanged, isChanged && isOwn ? 1 : 0])
    scope.stop()
  })

test('a session that ends later proves no new password', async () => {
  vi.spyOn(resetPasswordService, 'updatePassword').mockRejectedValue(failed(-1))
  // The check after the first send is lost as well, so nothing is known. The 401 comes only at the
  // second send, when the session may have ended for another reason, so it must not count as
  // success.
  vi.spyOn(touchIdService, 'validatePassword').mockReset().mockRejectedValueOnce(failed(-1)).mockRejectedValue(failed(401))
  const { form, scope, send } = openNewPassword()
  await send()
  await send()
  expect([form.resetSuccess, form.saving.failure]).toEqual([false, expect.stringContaining('We’re not sure')])
  scope.stop()
})

// `current_password` is what the second request has to carry: 'first' after a lost answer, since
// that change may have gone through, but still 'old' after a 400.
test.each([
  ['whose answer got lost, which may be the current one by now', -1, 'first'], ['that was refused, with no question about that', 400, 'old'],
])('another new password is sent after one %s', async (_, status, current_password) => {
  const { $crypto } = Orvia.services
  // Hashing returns the text unchanged, so the request bodies can be compared as plain words.
  vi.spyOn($crypto, 'hash').mockImplementation(async (text) => text)
  const update = vi.spyOn(resetPasswordService, 'updatePassword').mockReset().mockRejectedValueOnce(failed(status)).mockResolvedValue(undefined)
  vi.spyOn(touchIdService, 'validatePassword').mockReset().mockRejectedValueOnce(failed(-1)).mockResolvedValue(undefined)
  const { scope, send } = openNewPassword()
  for (const newPassword of ['first', 'second']) await send(newPassword)
  expect(update.mock.calls.map(([body]) => body)).toEqual([
    { current_password: 'old', new_password: 'first' }, { current_password, new_password: 'second' },
  ])
  scope.stop()
})

test('a code that the insurer refuses is told, though its dialog has closed', async () => {
  const next = vi.fn()
  Orvia.rootScope.notification = { next }
  // Closing stops the controller's scope, so the refusal arrives when the dialog can no longer
  // show it and has to go through the root scope's `notification`.
  const { scope, vm } = runController(Intro2FAPromptModalCtrl, { params: {}, modalInstance: { close: () => scope.stop() } })
  vi.spyOn(Orvia.services.payorService, 'submitPayorTFA').mockRejectedValue(failed(400))
  ;(vm as { submit(): void }).submit()
  await vi.waitFor(() => expect(next).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ body: expect.stringContaining('code does not work') })))
})
