import { Param } from '@uirouter/core'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { listOf } from '@/core/rest/listOf'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { fetchAreas } from '@/core/screens'
import { sameSession } from '@/core/storage/sameSession'
import { addressParams } from '@/core/wayBack'

/** Whether the page can open with these parameters: links may lack some. */
function canOpen(state: string, params: RouteParams) {
  const known = router.stateRegistry.get(state)?.$$state!().parameters()
  return !!known && Param.validates(known, params)
}

/** Opens the wanted screen. If the dashboard is open, reloads that instead. */
export async function redirectUser(state: string, params: RouteParams = {}, source?: string) {
  if (!router.stateRegistry.get(state)) await fetchAreas().catch(() => {})
  const target = canOpen(state, params) ? state : 'dashboard'
  if (target === state && Orvia.services.commonUtils.isDashboard(router.globals.current.name)) {
    if (source !== 'onboardingVideoModal') void leaveFor('dashboard', {}, { reload: true })
    return
  }
  // A page that only signs in or switches the member would lead here again, so replace it.
  const replace = ['guest', 'jwt_login', 'kinfold_switch'].includes(router.globals.current.name!)
  void leaveFor(target, addressParams(target, params), { reload: true, replace })
}

/** Requests what the first change of screen needs, while the invitations load. */
function askAhead() {
  const { dynamicSettingsService, kinfoldService } = Orvia.services
  const asked: Promise<unknown>[] = [
    kinfoldService.kinfoldPermissions(), kinfoldService.getKinfoldSwitchChoices(),
    dynamicSettingsService.clientFeatures(), dynamicSettingsService.clientConfigurations(),
  ]
  for (const answer of asked) answer.catch(() => {})
}

/** Opens the first screen. On the dashboard, offers pending invitations to Kinfold. */
export async function openFirstScreen(state: string, params: RouteParams, source?: string) {
  askAhead()
  const isStillHere = sameSession()
  const invitations = await Orvia.services.kinfoldService.getFamilyInviteList().then(listOf).catch(() => [])
  if (isStillHere()) await redirectUser(state, invitations.length ? { ...params, openInvitesModal: true } : params, source)
}
