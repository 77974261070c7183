import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { belongTo } from '@/core/storage/owners'
import { translate } from '@/core/texts/texts'
import { createEvent, namePage } from '../wizard/tracking'
import { refusalOf } from '../wizard/useWizard'
import type { Wizard } from '../wizard/useWizard'
import { allDone } from './allDone'

/** The policies are read in parts, and the third holds the documents themselves. */
const TERMS = 3
belongTo('visitor', 'privacyStep', 'termsOfServiceForm')
const EVENTS = [
  ['LOCK_N_KEY', 'Clicked Next'], ['UNDERSTAND_TERMS', 'Clicked Review Our Terms of Service'],
  ['TERMS_OF_SERVICE', 'Clicked Next'],
] as const

function openPart(wizard: Wizard, part: number) {
  Object.assign(wizard, { privacyStep: part, refusal: undefined })
  Orvia.services.appStorage.set('privacyStep', part)
  namePage(wizard)
  window.scrollTo(0, 0)
}

export function nextStep(wizard: Wizard): void {
  const { acceptedTerms, isLarkfield, privacyStep, tosStep } = wizard
  if (isLarkfield && privacyStep === TERMS && tosStep === 1 && !acceptedTerms) {
    Object.assign(wizard, { tosStep: 2, refusal: undefined })
    window.scrollTo(0, 0)
    return
  }
  const [section, event] = EVENTS[privacyStep - 1]!
  createEvent(section, event)
  openPart(wizard, privacyStep + 1)
}

export function backInPolicies(wizard: Wizard): void {
  const { acceptedClientTerms, isLarkfield, privacyStep, tosStep } = wizard
  if (isLarkfield && privacyStep === TERMS && tosStep === 2 && !acceptedClientTerms) {
    Object.assign(wizard, { tosStep: 1, refusal: undefined })
  } else openPart(wizard, privacyStep - 1)
}

/** Ticked boxes outlive a reload. */
export function keepTicks({ termsOfServiceForm }: Wizard): void {
  Orvia.services.appStorage.set('termsOfServiceForm', termsOfServiceForm)
}

function rememberAcceptance() {
  const { appStorage } = Orvia.services
  appStorage.set('user_info', { ...appStorage.get<UserInfo>('user_info'), accepted_terms: true }, {
    expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds',
  })
}

/** Resolves with what the platform has to say, or rejects when the terms are not accepted. */
async function acceptTos(wizard: Wizard, isForClient: boolean): Promise<string | undefined> {
  const isAccepted = isForClient ? wizard.clientTosAccepted : wizard.orviaTosAccepted
  if (isAccepted) return
  try {
    await Orvia.services.profileService.acceptTermsAndCondition(isForClient ? { accept_client_tos: true } : {})
    wizard[isForClient ? 'clientTosAccepted' : 'orviaTosAccepted'] = true
  } catch (error) {
    // The platform refuses what it has already.
    const refusal = refusalOf<{ detail: string }>(error)
    if (!refusal) throw error
    return refusal.detail
  }
}

export function submitTOSAccepted(wizard: Wizard, isForClient = false, eventPrefix?: string): Promise<void> {
  if (eventPrefix && !isVelmont()) Orvia.services.mixPanelService.trackEvent(`${eventPrefix}Clicked Next`)
  return wizard.busy(async () => {
    try {
      const remark = await acceptTos(wizard, isForClient)
      // Whoever signed out meanwhile leaves nothing behind.
      if (wizard.isGone) return
      rememberAcceptance()
      if (wizard.isLarkfield) nextStep(wizard)
      else display_opt_out_screens(wizard)
      wizard.refusal = remark
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      if (Orvia.services.commonUtils.getExpectedExceptionStatusCodes().includes(error.status)) return
      wizard.refusal = translate(
        'There was an error with accepting Terms and Conditions. Please contact technical support.')
    }
  })
}

/** The client may ask for a signature, or whether it may see the member's data. */
export function display_opt_out_screens(wizard: Wizard): void {
  if (wizard.display_commitment_form) wizard.openPage('auth-step')
  else if (wizard.display_share_data_with_client_toggle) wizard.openPage('opt-out')
  else allDone(wizard)
}
