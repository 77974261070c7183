/*
 * Keeps the two-factor state twice: `isOn` and `isByApp` are the state that `load` was given,
 * `switches` is what the page shows. A toggle moves the shown switch, requests a code from the
 * server and opens a dialog that fits the answer. Once that dialog has closed, the shown switches
 * are set from the loaded state again.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { VerificationCodeModalCtrl } from '../modals/VerificationCodeModalCtrl'
import type { CodeRequest } from '../modals/VerificationCodeModalCtrl'
import { switchesOf } from './twoFactorAuthService'
import type { TwoFactorCodeRequestAnswer, TwoFactorStatus } from './twoFactorAuthService'

const { templateUrls, TWILIO_STATUS_MAPPING, TWO_FACTOR_AUTH_METHODS: { GOOGLE, SMS } } = OV_CONSTANTS
const { DND_FROM_PROVIDER, SMS_SENT, UNSUBSCRIBE_FROM_TWILIO } = TWILIO_STATUS_MAPPING
/**
 * The type allows undefined so that `includes` accepts an answer without `sms_status`.
 */
const BLOCKED: (string | undefined)[] = [DND_FROM_PROVIDER, UNSUBSCRIBE_FROM_TWILIO]

/** Two-factor authentication. Every change requests a code, and takes effect once the member has entered it. */
export function secondStep({ mixPanelService, modalService, twoFactorAuthService }: Services) {
  const step = reactive({
    isLoaded: false, isOn: false, isByApp: false,
    /** The switches as shown, which change before the server has confirmed it. */
    switches: switchesOf(),
    changing: sending(() => translateMarkup('An error occurred while loading data. Please contact us at [[email]].'), { mayRepeat: true }),
    fetching: sending(() => translateMarkup(
      'An error occurred while fetching Backup Codes. [[aTag]]Please Refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')),

    load(status?: TwoFactorStatus) {
      // Calls `switchesOf` twice on purpose: `switches` must be an object of its own, apart from
      // `isOn` and `isByApp`. Without a status, everything is off and `isLoaded` is false.
      Object.assign(step, { isLoaded: !!status, switches: switchesOf(status), ...switchesOf(status) })
    },
    toggle2FA() {
      mixPanelService.trackEvent('Clicked Enable 2FA Authentication Toggle')
      // Two-factor authentication is first turned on with text messages; the app can replace them
      // through `toggleApp`.
      return flip('isOn', step.isOn ? turnOff : () => turnOn(SMS))
    },
    toggleApp() {
      mixPanelService.trackEvent('Clicked Use Google Authenticator App Toggle')
      // Changing the method means enabling again with the other one: SMS if the app is in use,
      // otherwise GOOGLE.
      return flip('isByApp', () => turnOn(step.isByApp ? SMS : GOOGLE))
    },
    displayBackupCodes: () => step.fetching.send(
      twoFactorAuthService.get2FABackupCodes,
      (codes) => modalService.open({ templateUrl: templateUrls.backupCodesModal, resolve: { codes } })),
  })

  /** If the change is given up or fails, both switches go back. */
  async function flip(name: 'isOn' | 'isByApp', change: () => Promise<void>) {
    // Starts from the loaded value, not from the shown one, so pressing twice during a change
    // gives the same position: with `isOn` false, both presses show true.
    step.switches[name] = !step[name]
    await change()
    // Reached only if `change` resolves, which is why the dialogs below turn a dismissal into a
    // normal end.
    step.switches = { isOn: step.isOn, isByApp: step.isByApp }
  }

  function turnOn(method: number): Promise<void> {
    return step.changing.send(() => twoFactorAuthService.enableTwoFactorAuth(method), (answer) => method === SMS
      ? askForMessageCode(answer, false, () => turnOn(SMS))
      : askForCode({ isSMSCode: false, totpUrl: answer.totp_url, otpGenerationError: !answer.totp_url, is2FADisable: false }))
  }

  function turnOff(): Promise<void> {
    // With the app in use the code comes from the app, so the `sms_status` of the answer isn't
    // looked at.
    return step.changing.send(twoFactorAuthService.disableTwoFactorAuth, (answer) => step.isByApp
      ? askForCode({ isSMSCode: false, otpGenerationError: false, is2FADisable: true })
      : askForMessageCode(answer, true, turnOff))
  }

  // Like `askForCode`, resolves only when the dialog has closed, as `flip` waits for that.
  function askForMessageCode({ sms_status }: TwoFactorCodeRequestAnswer, is2FADisable: boolean, askAgain: () => Promise<void>) {
    // SMS_SENT opens the plain code dialog. Any other status that isn't blocked, a missing one
    // included, opens it with `otpGenerationError` set.
    if (!BLOCKED.includes(sms_status)) {
      return askForCode({ isSMSCode: true, otpGenerationError: sms_status !== SMS_SENT, is2FADisable })
    }
    // Closing this dialog with a result requests a new code, whose answer may lead here again.
    // Dismissing it ends the change.
    return modalService.open({
      templateUrl: templateUrls.securityCarrierModal,
      resolve: { isByCarrier: sms_status === DND_FROM_PROVIDER },
    }).result.then(askAgain, () => {})
  }

  function askForCode(authenticationData: CodeRequest) {
    return modalService.open({
      templateUrl: templateUrls.verificationCodeModal, controller: VerificationCodeModalCtrl,
      resolve: { authenticationData },
    }).result.catch(() => {})
  }
  return step
}
