/*
 * Carries out "Back" for the wizard. `goBack` asks `wayBack` for the direction, then moves within
 * the policies, turns pages, opens sign-in or ends the registration. In the identity flow it
 * tracks and reports first, while `cursor` still points at the page being left.
 */
import { leadBack } from '@/core/openPage'
import { clearPersonalInfo, saveAbandonedRegData } from '../identity/identityRecord'
import { backInPolicies } from '../closing/policies'
import { currentPage } from './currentPage'
import type { PageName } from './flows'
import { leaveForSignIn } from './leaveForSignIn'
import { createEvent } from './tracking'
import type { Wizard } from './useWizard'
import { wayBack } from './wayBack'

/** Leads back to the page that opened the registration. */
export function cancelRegistration(_: Wizard): void {
  currentPage.remove()
  void leadBack('login')
}

const SECTIONS = {
  verifyIDMastercard: 'VERIFY_ID', verifyPhoneMC: 'VERIFY_INFO', addPersonalInfoFull: 'PERSONAL_INFORMATION',
  createAccountPrefilled: 'CREATE_ACCOUNT',
} as const
/**
 * Indexed by `privacyStep - 1`. Step 1 has no section, so "Back" there tracks nothing, while step
 * 2 gives `UNDERSTAND_TERMS`.
 */
const POLICY_SECTIONS = [undefined, 'UNDERSTAND_TERMS', 'TERMS_OF_SERVICE', 'COLLECT_DATA'] as const

/** Tracks "Back" in the identity flow, and reports abandoned data to the identity service. */
function leaveIdentityPage(wizard: Wizard, page: PageName) {
  // The cast lets any page name through. One that `SECTIONS` lacks gives undefined, and the event
  // is skipped.
  const section = page === 'privacy' ? POLICY_SECTIONS[wizard.privacyStep - 1] : SECTIONS[page as keyof typeof SECTIONS]
  if (section) createEvent(section, 'Clicked Back')
  if (page !== 'addPersonalInfoFull' && page !== 'createAccountPrefilled') return
  // Saving has to come before the clearing below, since both work on the same wizard.
  if (wizard.userIdentity) saveAbandonedRegData(wizard)
  if (page === 'addPersonalInfoFull') clearPersonalInfo(wizard)
}

export function goBack(wizard: Wizard): void {
  // There are no pages if the settings failed to load.
  if (!wizard.pages.length) return cancelRegistration(wizard)
  if (wizard.flow === 'identityAssist') leaveIdentityPage(wizard, wizard.pages[wizard.cursor]!.name)
  // A number counts pages back, so it is negated below: 2, for skipped digits, becomes
  // `changePage(-2)`.
  const way = wayBack({ ...wizard, isInvited: !!wizard.inviteToken })
  if (way === 'part') backInPolicies(wizard)
  else if (way === 'login') leaveForSignIn(wizard)
  else if (way === 'out') cancelRegistration(wizard)
  else wizard.changePage(-way)
}
