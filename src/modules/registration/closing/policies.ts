import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { leaveForSignIn } from '../wizard/leaveForSignIn'
import { createEvent, namePage } from '../wizard/tracking'
import type { Wizard } from '../wizard/useWizard'
import { allDone } from './allDone'
import { keepReading } from './reading'

/** The part of the policies that holds the documents themselves. */
const TERMS = 3
const EVENTS = [
  ['LOCK_N_KEY', 'Clicked Next'], ['UNDERSTAND_TERMS', 'Clicked Review Our Terms of Service'],
  ['TERMS_OF_SERVICE', 'Clicked Next'],
] as const

function openPart(wizard: Wizard, part: number) {
  wizard.privacyStep = part
  wizard.asking.failure = undefined
  keepReading('privacyStep', part)
  namePage(wizard)
}

/** Opens one of the two sets of terms that Larkfield's members accept. */
function openTerms(wizard: Wizard, step: number) {
  wizard.tosStep = step
  wizard.asking.failure = undefined
}

export function nextStep(wizard: Wizard): void {
  const { acceptedTerms, isLarkfield, privacyStep, tosStep } = wizard
  if (isLarkfield && privacyStep === TERMS && tosStep === 1 && !acceptedTerms) {
    openTerms(wizard, 2)
    return
  }
  const [section, event] = EVENTS[privacyStep - 1]!
  createEvent(section, event)
  openPart(wizard, privacyStep + 1)
}

export function backInPolicies(wizard: Wizard): void {
  const { acceptedClientTerms, isLarkfield, privacyStep, tosStep } = wizard
  if (isLarkfield && privacyStep === TERMS && tosStep === 2 && !acceptedClientTerms) {
    openTerms(wizard, 1)
  } else openPart(wizard, privacyStep - 1)
}

/** Ticked boxes outlive a reload. */
export function keepTicks({ termsOfServiceForm }: Wizard): void {
  keepReading('termsOfServiceForm', termsOfServiceForm)
}

/** Keeps the terms from showing again after a reload. */
function rememberAcceptance(isForClient: boolean) {
  const { appStorage } = Orvia.services
  const accepted = isForClient ? { accepted_client_terms: true } : { accepted_terms: true }
  appStorage.set('user_info', { ...appStorage.get<UserInfo>('user_info'), ...accepted }, {
    expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds',
  })
}

export async function submitTOSAccepted(wizard: Wizard, isForClient = false, eventPrefix?: string): Promise<void> {
  // The session may have run out. After signing in the member is back here, with all boxes still ticked.
  if (!Orvia.services.appStorage.get('auth_token')) return leaveForSignIn(wizard)
  if (eventPrefix && !isVelmont()) Orvia.services.mixPanelService.trackEvent(`${eventPrefix}Clicked Next`)
  const own = isForClient ? 'clientTosAccepted' : 'orviaTosAccepted'
  const goOn = () => wizard.isLarkfield ? nextStep(wizard) : display_opt_out_screens(wizard)
  return wizard.ask(async () => {
    if (!wizard[own]) await Orvia.services.profileService.acceptTermsAndCondition(isForClient ? { accept_client_tos: true } : {})
    wizard[own] = true
    rememberAcceptance(isForClient)
  }, goOn, ({ status }) => {
    if (status !== OV_CONSTANTS.settings.BAD_REQUEST) {
      return translate('There was an error with accepting Terms and Conditions. Please contact technical support.')
    }
    // A "bad request" means that the terms are accepted already, so it is no error for the member.
    rememberAcceptance(isForClient)
    goOn()
  })
}

/** Opens the client's form to sign or its data sharing choice, if it has them. */
export function display_opt_out_screens(wizard: Wizard): void {
  if (wizard.display_commitment_form) wizard.openPage('auth-step')
  else if (wizard.display_share_data_with_client_toggle) wizard.openPage('opt-out')
  else allDone(wizard)
}
