import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { trackOnPage } from '../wizard/tracking'
import { refusalOf, reportError } from '../wizard/useWizard'
import type { Wizard } from '../wizard/useWizard'

const BLOCKED = 'You have exceeded the maximum number of registration attempts without verifying your account.'

export const withoutBlanks = (phone: string) => phone.replace(/\s/g, '')

/** Where the one-time code will go, and which page comes next. False: this person can't be verified. */
function goOn(wizard: Wizard): boolean {
  const { found, forms: { registrationForm: { email, phone } }, inviteToken, isVelmont } = wizard
  if (!wizard.noAccessCodeRegistrationFlow) {
    wizard.changePage()
    return true
  }
  const { hideInitialDigitsPhoneNumber } = Orvia.services.commonUtils
  wizard.codeTo = found.hasOtherContact
    ? { email: found.email, phone: found.phone, shownPhone: found.phone }
    : { email, phone: withoutBlanks(phone), shownPhone: hideInitialDigitsPhoneNumber(withoutBlanks(phone)) }

  const isTrusted = found.isLimited || found.isOpen || !!inviteToken
  if (!found.hasOtherContact && !found.asksForSsn && !isTrusted && !isVelmont) return false
  wizard.ssnSkipped = found.hasOtherContact || !found.asksForSsn && isTrusted
  if (wizard.ssnSkipped && wizard.flow === 'dataValidation') wizard.openPage('verifyId')
  else wizard.changePage()
  return true
}

function blockedMessage() {
  if (Orvia.rootScope.liveChatDisabled) return translate(BLOCKED)
  return translateMarkup(
    'You have exceeded the maximum number of registration attempts without verifying your account. Please [[aTagStart]]contact support[[aTagEnd]] to unlock your account.',
    { aTagStart: markup`<a href="" id="support-live-chat" data-action="support">`, aTagEnd: markup`</a>` })
}

/** Asks whether the e-mail and the phone number are free. */
export function submitRegistration(wizard: Wizard) {
  if (Orvia.rootScope.isOrvia) trackOnPage('Clicked Next')
  return wizard.busy(async () => {
    const { email, phone } = wizard.forms.registrationForm
    wizard.ssnSkipped = false
    try {
      await Orvia.services.profileService.validateEmailPhoneRegistrationCode({ phone: withoutBlanks(phone), email })
    } catch (error) {
      const refusal = refusalOf<Record<string, string[]>>(error)
      if (!refusal) return reportError(error)
      const { email: emailTexts, non_field_errors, ...others } = refusal
      if (emailTexts?.[0] === OV_CONSTANTS.ACCOUNT_BLOCKED_ERROR_MESSAGE) wizard.fieldRefusals.email = blockedMessage()
      else await wizard.refuse({ email: emailTexts })
      wizard.refusal = non_field_errors?.[0]
      return wizard.refuse(others)
    }
    if (!goOn(wizard)) {
      wizard.refusal = translate('Unable to verify your account currently. Please try again later or contact support.')
    }
  })
}
