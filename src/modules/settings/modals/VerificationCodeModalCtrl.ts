import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { refusalOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { switchesOf } from '../privacy_security/twoFactorAuthService'

export interface CodeRequest {
  /** The code comes by text message; otherwise the authenticator app shows it. */
  isSMSCode: boolean
  /** Address of the QR code that adds the account to the authenticator app. */
  totpUrl?: string
  /** No message or QR code could be created. An older code may still be right. */
  otpGenerationError: boolean
  is2FADisable: boolean
}
const { GOOGLE, SMS } = OV_CONSTANTS.TWO_FACTOR_AUTH_METHODS

/** Takes the code that confirms a change of two-factor authentication. */
export function VerificationCodeModalCtrl(
  { mixPanelService, twoFactorAuthService }: Services,
  { authenticationData, modalInstance }: { authenticationData: CodeRequest, modalInstance: ModalInstance },
) {
  const { is2FADisable, isSMSCode } = authenticationData
  const parent = isSMSCode ? '2FA Authentication Code' : 'Google Authenticator App Authentication Code'
  const vm = reactive({
    ...authenticationData,
    form: useForm(),
    code: '',
    verifying: sending((error) => {
      return refusalOf(error, 'totp') ?? refusalOf(error) ?? translateMarkup(
        'An error occurred while validating code.[[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]]')
    }, { mayRepeat: true }),
    submit,
    close: () => modalInstance.dismiss(),
    event: (deed: string) => isVelmont() ? `${parent} - ${deed}` : undefined,
    track: (deed: string) => { if (isVelmont()) mixPanelService.trackEvent(`${parent} - ${deed}`) },
  })

  function submit() {
    const totp = vm.code
    return vm.verifying.send(async () => {
      await (is2FADisable
        ? twoFactorAuthService.verifyDisableTwoFactorAuth({ totp })
        : twoFactorAuthService.verifyTwoFactorAuth({ two_factor_auth: isSMSCode ? SMS : GOOGLE, totp }))
      mixPanelService.trackEvent(is2FADisable ? '2FA Disabled' : '2FA Enabled')
    }, () => {
      modalInstance.dismiss()
      void router.stateService.reload()
    }, { found, success: translate(is2FADisable ? 'Two-factor authentication is off.' : 'Two-factor authentication is on.') })
  }
  /** A code works only once, so after a lost answer the status says whether it was accepted. */
  async function found() {
    const { isByApp, isOn } = switchesOf(await twoFactorAuthService.get2FAStatus())
    return (is2FADisable ? !isOn : isOn && isByApp !== isSMSCode) || undefined
  }
  return vm
}
export type VerificationCodeModalCtrl = ReturnType<typeof VerificationCodeModalCtrl>
