/*
 * Checks the typed e-mail and phone number with the server, and decides how a person proves who
 * they are. The decision rests on `wizard.found`, which the check of the person has to fill
 * beforehand. It sets the target of the one-time code first and then opens the page for the code
 * or for the social security number. The submit of the personal data page uses the same decision
 * in another flow.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { trackOnPage } from '../wizard/tracking'
import type { Wizard } from '../wizard/useWizard'

const BLOCKED = 'You have exceeded the maximum number of registration attempts without verifying your account.'

/**
 * Removes white space and nothing else: '555 010 1234' becomes '5550101234', while hyphens and
 * brackets stay.
 */
export const withoutBlanks = (phone: string) => phone.replace(/\s/g, '')

/** Whether the client accepts people it doesn't know. */
export const isWelcome = ({ found, inviteToken }: Wizard) => found.isLimited || found.isOpen || !!inviteToken

/** After the check of the person: sets where the one-time code goes, and opens the next page. */
export function askForProof(wizard: Wizard): void {
  const { found, forms: { registrationForm: { email, phone } }, isVelmont } = wizard
  const { hideInitialDigitsPhoneNumber } = Orvia.services.commonUtils
  // A contact that the client has on file replaces both typed values, even if it is just an
  // e-mail. The phone is then '' and not the typed number.
  wizard.codeTo = found.hasOtherContact
    ? { email: found.email, phone: found.phone, shownPhone: found.phone }
    : { email, phone: withoutBlanks(phone), shownPhone: hideInitialDigitsPhoneNumber(withoutBlanks(phone)) }

  // `&&` binds before `||`, so a contact on file skips the number even if the client asks for it.
  // Without such a contact, an open client that asks for it gets false here, and one that doesn't
  // gets true.
  wizard.ssnSkipped = found.hasOtherContact || !found.asksForSsn && isWelcome(wizard)
  if (wizard.ssnSkipped) wizard.openPage('verifyId')
  else if (found.asksForSsn || isVelmont) wizard.openPage('ssnVerification')
  else wizard.asking.failure = translate('Unable to verify your account currently. Please try again later or contact support.')
}

function blockedMessage() {
  if (Orvia.rootScope.liveChatDisabled) return translate(BLOCKED)
  return translateMarkup(
    'You have exceeded the maximum number of registration attempts without verifying your account. Please [[aTagStart]]contact support[[aTagEnd]] to unlock your account.',
    { aTagStart: markup`<a href="" id="support-live-chat" data-action="support">`, aTagEnd: markup`</a>` })
}

function refused(wizard: Wizard, error: ApiError) {
  const { email, ...others } = refusalsOf(error)
  if (email !== OV_CONSTANTS.ACCOUNT_BLOCKED_ERROR_MESSAGE) return wizard.refuse({ email, ...others })
  // Set directly on the field, as this text replaces the server's. Other refusals still go through
  // `refuse`, but not an empty set of them.
  wizard.fieldRefusals.email = blockedMessage()
  if (Object.keys(others).length) return wizard.refuse(others)
}

/** Checks whether the e-mail and the phone number are still free. */
export function submitRegistration(wizard: Wizard) {
  if (Orvia.rootScope.isOrvia) trackOnPage('Clicked Next')
  const { email, phone } = wizard.forms.registrationForm
  return wizard.ask(
    () => Orvia.services.profileService.validateEmailPhoneRegistrationCode({ phone: withoutBlanks(phone), email }),
    // Other flows check the person later, or need no proof thanks to an access code.
    () => wizard.flow === 'dataValidation' ? askForProof(wizard) : wizard.changePage(), (error) => refused(wizard, error))
}
