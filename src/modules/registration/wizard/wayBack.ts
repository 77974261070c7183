import { placeOf } from './flows'
import type { Flow, RegistrationPage } from './flows'

export interface Place {
  flow: Flow
  pages: RegistrationPage[]
  cursor: number
  /** The access code came with an invitation. */
  isInvited: boolean
  ssnSkipped: boolean
  /** Part of the policy page. */
  privacyStep: number
  /** The account exists, so nothing leads back to the pages before. */
  hasAccount: boolean
  /** The authorization form is still to be signed. */
  display_commitment_form: boolean
}

/** Where "Back" leads: a number of pages back, to the previous part of the policies, to sign-in, or out of the registration. */
export function wayBack(place: Place): number | 'part' | 'login' | 'out' {
  const { cursor, flow, pages } = place
  const page = pages[cursor]!
  const policies = placeOf(pages, 'privacy')
  const form = placeOf(pages, 'auth-form')

  if (cursor > policies) return cursor === form ? 1 : cursor > form ? 2 : 'out'
  if (cursor === policies) return place.privacyStep > 1 ? 'part' : 'out'
  if (page.name === 'verifyId' && place.ssnSkipped) return 2
  if (cursor > 0) return 1
  return flow === 'accessCode' && !place.isInvited ? 'login' : 'out'
}

export function canGoBack(place: Place): boolean {
  const { cursor, pages } = place
  const page = pages[cursor]
  if (!page || page.backDisabled || page.isComingFromMFE) return false
  if (cursor < placeOf(pages, 'privacy')) return !place.hasAccount
  if (page.name === 'privacy') return place.privacyStep > 1
  return cursor >= placeOf(pages, 'auth-form') && place.display_commitment_form
}
