import { nextTick } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { samePage } from '@/core/guard/wantedPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalOf } from '@/core/rest/refusals'
import type { RouteParams } from '@/core/routes'
import { closeScreens } from '@/core/screens'
import { allSent } from '@/core/sending/sending'
import type { Sending } from '@/core/sending/sending'
import { forgetMember } from '@/core/storage/forgetWithMember'
import { inTab } from '@/core/storage/stored'
import { translate } from '@/core/texts/texts'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import { startIsChosen } from '@/shared/menu/startIsChosen'
import type { KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'

/** Where the switch leads. Empty means the landing page. */
export interface SwitchTarget { name?: string, params?: RouteParams | string }
/** What a form stores, so that it can go on in the other member's account. */
export interface StoredItem { name: string, data: unknown }
/** Where the caller shows that a switch runs, and why it failed. Dialogs also pass `switching`, and stay open while it sends. */
export type SwitchScope<Flag extends string = 'ajaxLoading'> =
  { kinfoldSwitchError?: string, switching?: Pick<Sending, 'send'> } & Record<Flag, boolean>

const { KINFOLD_MIXPANEL_TEXT, LANDING_PAGE } = OV_CONSTANTS
const REFUSED_WITH_REASON = 430

/** Returns a function that says whether the member still waits for a late answer: in the dialog on top, or otherwise on the page. */
export function waitingHere(isInDialog: boolean): () => boolean {
  const { stack } = Orvia.services.modalService
  const dialog = stack.at(-1)
  // The app may change the page below a dialog by itself, so in a dialog only the dialog counts.
  return isInDialog ? () => !!dialog && stack.includes(dialog) : samePage()
}

/**
 * Switches to another member. Returns `undefined`, with the session unchanged, if that
 * failed (see the scope's `kinfoldSwitchError`) or the member has gone elsewhere.
 */
export async function switchToKFOnSpecificState<Flag extends string>(
  scope: SwitchScope<Flag>, username: string, loadingFlagName: Flag, target: SwitchTarget = {}, storedItem?: StoredItem,
  switchBack = false,
): Promise<LoginResponse | undefined> {
  const flags: Record<string, boolean> = scope
  let answer: LoginResponse | undefined
  const underWay = allSent()
  const isWaiting = waitingHere(!!scope.switching)
  async function change() {
    scope.kinfoldSwitchError = undefined
    // If the last change was refused, don't switch: that would close the form that shows why.
    if (!await underWay) scope.kinfoldSwitchError = translate('Your last change could not be saved. Please check it before you open the other account.')
    else if (isWaiting()) {
      answer = await Orvia.services.kinfoldService.switchKinfold({ username }).catch(async (failed: unknown) => {
        scope.kinfoldSwitchError = await reasonOf(failed)
        return undefined
      })
    }
    if (!isWaiting()) answer = undefined
    if (answer) await enterAccount(answer, target, storedItem, switchBack)
    flags[loadingFlagName] = false
  }
  await (scope.switching ? scope.switching.send(change) : change())
  return answer
}

async function enterAccount(answer: LoginResponse, target: SwitchTarget, storedItem?: StoredItem, switchBack = false) {
  const { appStorage, consentService, kinfoldService, mixPanelService, modalService, myChartUtils } = Orvia.services
  const landingState = target.name || LANDING_PAGE

  // The last member's screens close first: they must not show under the new name, nor store anything after `forgetMember`.
  modalService.dismissAll()
  closeScreens()
  await nextTick()
  forgetMember('switch')
  // Stored before the new member's first screen opens, which reads it.
  if (storedItem) inTab(storedItem.name, 'signedIn').set(storedItem.data)
  // After a switch by a form, `use_switched_data` lets the form switch back by itself. Members who chose the account stay in it.
  if (storedItem) appStorage.set('use_switched_data', true)
  else appStorage.remove('use_switched_data')
  startIsChosen.set(false)

  kinfoldService.processAfterKinfoldSwitch(answer, landingState, target.params)
  consentService.refreshConsentChoices().catch(() => {})
  const isBackToSelf = answer.is_original_user ?? true
  mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: isBackToSelf ? 'switch back to self' : 'switch' })
  if (!switchBack && landingState === LANDING_PAGE) {
    myChartUtils.checkAuthenticationAndOpenMyChartConnectModal().catch(() => {})
  }
}

async function reasonOf(failed: unknown) {
  const reason = (failed as ApiError).status === REFUSED_WITH_REASON && refusalOf(failed)
  if (reason) return reason
  const { kinfoldService } = Orvia.services
  const kinfoldTerm = await kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM)
  return translate('An error occurred while switching [[kinfoldTerm]] member. Please contact us at [[email]].', { kinfoldTerm })
}

/** Remembers that the member has been switched to, so that the next switch asks nothing. */
export function updateInviteeSwitchedInKinfoldMemberCookie({ username }: KinfoldSwitchChoice) {
  const members = kinfoldMembers.get()
  if (members) kinfoldMembers.set(members.map((one) => one.username === username ? { ...one, invitee_switched: true } : one))
}

/** Switches to a member of the family, and opens the landing page. */
export async function switchFamilyMember(member: KinfoldSwitchChoice, scope: SwitchScope) {
  scope.ajaxLoading = true
  const answer = await switchToKFOnSpecificState(scope, member.username, 'ajaxLoading')
  if (answer && !member.invitee_switched) updateInviteeSwitchedInKinfoldMemberCookie(member)
  return answer
}
