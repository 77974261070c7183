import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { RouteParams } from '@/core/routes'
import { forgetMember } from '@/core/storage/forgetWithMember'
import { translate } from '@/core/texts/texts'
import type { LoginResponse } from '@/modules/login/loginResponse'
import type { KinfoldSwitchChoice } from '../kinfoldMember'

/** Where the switch leads. Empty means the landing page. */
export interface SwitchTarget { name?: string, params?: RouteParams | string }
/** What a form needs to go on under the new member. */
export interface StoredItem { name: string, data: unknown }
/** Where the caller shows that a switch runs, and why it failed. */
export type SwitchScope<Flag extends string = 'ajaxLoading'> = { kinfoldSwitchError?: string } & Record<Flag, boolean>

const { APP_STORAGE_KEYS: { KF_MEMBERS }, KINFOLD_MIXPANEL_TEXT, LANDING_PAGE } = OV_CONSTANTS
const REFUSED_WITH_REASON = 430

/**
 * Goes on as another member. Answers with nothing when that failed; then nothing of the session has changed, and
 * `kinfoldSwitchError` of the scope says why.
 */
export async function switchToKFOnSpecificState<Flag extends string>(
  scope: SwitchScope<Flag>, username: string, loadingFlagName: Flag, target: SwitchTarget = {}, storedItem?: StoredItem,
  switchBack = false,
): Promise<LoginResponse | undefined> {
  const flags: Record<string, boolean> = scope
  scope.kinfoldSwitchError = undefined
  const answer = await Orvia.services.kinfoldService.switchKinfold({ username }).catch(async (failed: unknown) => {
    scope.kinfoldSwitchError = await reasonOf(failed)
  })
  if (answer) enterAccount(answer, target, storedItem, switchBack)
  flags[loadingFlagName] = false
  return answer || undefined
}

function enterAccount(answer: LoginResponse, target: SwitchTarget, storedItem?: StoredItem, switchBack = false) {
  const { appStorage, consentService, kinfoldService, mixPanelService, myChartUtils } = Orvia.services
  const landingState = target.name || LANDING_PAGE

  forgetMember('switch')
  // The first screen of the new member finds these in place.
  if (storedItem) appStorage.set(storedItem.name, storedItem.data)
  if (switchBack) appStorage.remove('use_switched_data')
  else appStorage.set('use_switched_data', true)
  // Who was sent to a certain page isn't led on from there to the first one that is open to them.
  localStorage.setItem('hasStateSwitch', String(landingState !== LANDING_PAGE))

  kinfoldService.processAfterKinfoldSwitch(answer, landingState, target.params)
  consentService.refreshConsentChoices().catch(() => {})
  const isBackToSelf = answer.is_original_user ?? true
  mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: isBackToSelf ? 'switch back to self' : 'switch' })
  if (!switchBack && landingState === LANDING_PAGE) {
    myChartUtils.checkAuthenticationAndOpenMyChartConnectModal().catch(() => {})
  }
}

async function reasonOf(failed: unknown) {
  if (failed instanceof ApiError && failed.status === REFUSED_WITH_REASON) {
    const { detail } = failed.response.data as { detail?: string }
    if (detail) return detail
  }
  const { kinfoldService } = Orvia.services
  const kinfoldTerm = await kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM)
  return translate('An error occurred while switching [[kinfoldTerm]] member. Please contact us at [[email]].', {
    kinfoldTerm, email: OV_CONSTANTS.SUPPORT_EMAIL,
  })
}

/** Remembers that the member has been switched to, so that the next switch asks nothing. */
export function updateInviteeSwitchedInKinfoldMemberCookie({ username }: KinfoldSwitchChoice) {
  const stored = localStorage.getItem(KF_MEMBERS)
  if (!stored) return
  const members = JSON.parse(stored) as KinfoldSwitchChoice[]
  const member = members.find((one) => one.username === username)
  if (member) member.invitee_switched = true
  localStorage.setItem(KF_MEMBERS, JSON.stringify(members))
}

/** Goes on as a member of the family, on the landing page. */
export async function switchFamilyMember(member: KinfoldSwitchChoice, scope: SwitchScope) {
  scope.ajaxLoading = true
  const answer = await switchToKFOnSpecificState(scope, member.username, 'ajaxLoading')
  if (answer && !member.invitee_switched) updateInviteeSwitchedInKinfoldMemberCookie(member)
  return answer
}
