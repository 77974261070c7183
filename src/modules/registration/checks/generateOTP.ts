/*
 * Requests a one-time code by text message or e-mail and decides whether the wizard may go on.
 * `generateOTP` clears the old input, asks the platform and judges the status it returns. A code
 * that was sent is kept in `wizard.sentCode` and the next page opens. Otherwise the page stays,
 * with the reason from `heldBack` or the general text from `notSent`.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { Wizard } from '../wizard/useWizard'

const { EMAIl_TFA_STATUS, TWILIO_NUMBER, TWILIO_STATUS_MAPPING } = OV_CONSTANTS

type Channel = 'phone' | 'email'
interface SentCode { uid: string, validation_token: string, status: string }

/** Link that opens a ready text message. Android and iOS differ in its format. */
function startMessageLink() {
  const { deviceService } = Orvia.services
  // In a browser the link carries no text, so the member has to type it.
  const body = !deviceService.isMobileApp ? '' : Orvia.rootScope.IS_ANDROID ? '?body=START' : '&body=START'
  return `sms:${TWILIO_NUMBER}${body}`
}

/**
 * Members with `hasOtherContact` are pointed to support, the others back to the page where they
 * can correct the entry.
 */
function notSent({ found: { hasOtherContact } }: Wizard, channel: Channel) {
  if (channel === 'email') {
    return translate(hasOtherContact
      ? 'We were unable to send you a confirmation code. Please check the email above or contact support.'
      : 'We were unable to send you a confirmation code. Please check the email above. If incorrect, go back to the \'Create Account\' screen and enter the correct email.')
  }
  return translate(hasOtherContact
    ? 'We were unable to send you a confirmation code. Please check the primary number above or contact support.'
    : 'We were unable to send you a confirmation code. Please check the primary number above. If incorrect, go back to the \'Create Account\' screen and enter the correct number.')
}

/** The reason why the phone gets no text messages, if the platform names one. */
function heldBack(status?: string): string | Markup | undefined {
  if (status === TWILIO_STATUS_MAPPING.DND_FROM_PROVIDER) {
    return translate('Your primary number is restricted from receiving SMS messages by your carrier.')
  }
  if (status === TWILIO_STATUS_MAPPING.UNSUBSCRIBE_FROM_TWILIO) {
    const number = Orvia.services.commonUtils.updatePhoneNumberFormat(TWILIO_NUMBER)
    return translateMarkup(
      'Your primary number is currently restricted from receiving SMS messages. Please text "START" to [[aTag]][[number]][[aTagEnd]] to enable Two Factor Authentication.',
      { aTag: markup`<a href="${startMessageLink()}">`, aTagEnd: markup`</a>`, number })
  }
}

export function generateOTP(wizard: Wizard, channel: Channel) {
  const form = wizard.forms.securityVerificationForm
  // The next page says that there were too many attempts.
  if (form.unsuccessfulAttempts >= form.allowedAttempts) return wizard.changePage()
  // A code typed earlier must not be left standing when a new one is requested.
  form.code = ''
  wizard.showChatOnTFAGenerate = false

  return wizard.ask(
    // Catch failures here: members can still try the other channel.
    () => Orvia.services.profileService.twoFactorGenerationRegistration<SentCode>({ [channel]: wizard.codeTo[channel] })
      .catch(() => undefined),
    (sent) => {
      // A failed request arrives here as `undefined`. It has no status, so it names no obstacle
      // and ends in the general text.
      const obstacle = heldBack(sent?.status)
      // The channels are judged in opposite ways: an e-mail counts as sent unless the status
      // denies it, a text message only if the status confirms it. An unfamiliar status therefore
      // passes for e-mail and fails for the phone.
      const hasLeft = channel === 'email'
        ? sent && sent.status !== EMAIl_TFA_STATUS.EMAIl_NOT_SENT : sent?.status === TWILIO_STATUS_MAPPING.SMS_SENT
      if (hasLeft) {
        // Stored before the page changes, so that the next page finds it.
        wizard.sentCode = sent
        return wizard.changePage()
      }
      // Set by hand, because the request's failure was caught above and doesn't reach
      // `wizard.ask`.
      wizard.asking.failure = obstacle ?? notSent(wizard, channel)
      // The chat is offered only if the platform named no reason that the member can be told.
      wizard.showChatOnTFAGenerate = !obstacle
    })
}
