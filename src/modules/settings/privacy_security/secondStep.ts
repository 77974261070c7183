import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import { VerificationCodeModalCtrl } from '../modals/VerificationCodeModalCtrl'
import type { CodeRequest } from '../modals/VerificationCodeModalCtrl'
import type { TwoFactorCodeRequestAnswer, TwoFactorStatus } from './twoFactorAuthService'

const { templateUrls, TWILIO_STATUS_MAPPING, TWO_FACTOR_AUTH_METHODS: { GOOGLE, SMS } } = OV_CONSTANTS
const { DND_FROM_PROVIDER, SMS_SENT, UNSUBSCRIBE_FROM_TWILIO } = TWILIO_STATUS_MAPPING
const BLOCKED: (string | undefined)[] = [DND_FROM_PROVIDER, UNSUBSCRIBE_FROM_TWILIO]
const DIALOG = { size: 'SIZE_414', windowClass: 'animate-bottom' }
const is = (text: string | undefined, expected: string) => text?.toLowerCase() === expected

/**
 * The second step of signing in. Every change asks the server for a code first; until the member has given it back,
 * both switches show what holds.
 */
export function secondStep(
  { mixPanelService, modalService, twoFactorAuthService }: Services, clear: () => void, fail: (error: unknown, text?: string) => void,
) {
  const newest = latest()
  const step = reactive({
    isLoaded: false, isOn: false, isByApp: false, isBusy: false,

    load(status?: TwoFactorStatus) {
      step.isLoaded = !!status
      step.isOn = is(status?.status, 'true')
      step.isByApp = step.isOn && is(status?.two_factor_auth_type, 'google authenticator')
    },
    toggle2FA() {
      mixPanelService.trackEvent('Clicked Enable 2FA Authentication Toggle')
      return step.isOn ? turnOff() : turnOn(SMS)
    },
    toggleApp() {
      mixPanelService.trackEvent('Clicked Use Google Authenticator App Toggle')
      return turnOn(step.isByApp ? SMS : GOOGLE)
    },
    async displayBackupCodes() {
      const codes = await busyWith(twoFactorAuthService.get2FABackupCodes(),
        'An error occurred while fetching Backup Codes. [[aTag]]Please Refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
      if (codes) modalService.open({ ...DIALOG, templateUrl: templateUrls.backupCodesModal, resolve: { codes } })
    },
  })

  async function busyWith<T>(request: Promise<T>, failure?: string) {
    clear()
    step.isBusy = true
    try { return await newest(request) } catch (error) { fail(error, failure) } finally { step.isBusy = false }
  }

  async function turnOn(method: number): Promise<void> {
    const answer = await busyWith(twoFactorAuthService.enableTwoFactorAuth(method))
    if (!answer) return
    if (method === SMS) return askForMessageCode(answer, false, () => turnOn(SMS))
    askForCode({ isSMSCode: false, totpUrl: answer.totp_url, otpGenerationError: !answer.totp_url, is2FADisable: false })
  }

  async function turnOff(): Promise<void> {
    const answer = await busyWith(twoFactorAuthService.disableTwoFactorAuth())
    if (!answer) return
    if (!step.isByApp) return askForMessageCode(answer, true, turnOff)
    askForCode({ isSMSCode: false, otpGenerationError: false, is2FADisable: true })
  }

  function askForMessageCode({ sms_status }: TwoFactorCodeRequestAnswer, is2FADisable: boolean, askAgain: () => unknown) {
    if (!BLOCKED.includes(sms_status)) {
      return askForCode({ isSMSCode: true, otpGenerationError: sms_status !== SMS_SENT, is2FADisable })
    }
    modalService.open<void>({
      ...DIALOG, templateUrl: templateUrls.securityCarrierModal,
      resolve: { isByCarrier: sms_status === DND_FROM_PROVIDER },
    }).result.then(askAgain, () => {})
  }

  function askForCode(authenticationData: CodeRequest) {
    modalService.open({
      ...DIALOG, templateUrl: templateUrls.verificationCodeModal, controller: VerificationCodeModalCtrl,
      resolve: { authenticationData },
    })
  }
  return step
}
