import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { fetchAreas } from '@/core/screens'
import { addressParams } from '@/core/wayBack'

/** Opens the wanted screen; on the dashboard it draws the dashboard anew. */
export async function redirectUser(state: string, params: RouteParams = {}, source?: string) {
  if (!router.stateRegistry.get(state)) await fetchAreas().catch(() => {})
  const isKnown = !!router.stateRegistry.get(state)
  if (isKnown && Orvia.services.commonUtils.isDashboard(router.globals.current.name)) {
    if (source !== 'onboardingVideoModal') void leaveFor('dashboard', {}, { reload: true })
    return
  }
  // The page that led here by signing in or switching the member would do so again.
  const replace = ['jwt_login', 'kinfold_switch'].includes(router.globals.current.name!)
  void leaveFor(isKnown ? state : 'dashboard', addressParams(state, params), { reload: true, replace })
}

/** What the first change of screen asks for; none of it has to wait for the invitations. */
function askAhead() {
  const { dynamicSettingsService, kinfoldService } = Orvia.services
  const asked: Promise<unknown>[] = [
    kinfoldService.kinfoldPermissions(), kinfoldService.getKinfoldSwitchChoices(),
    dynamicSettingsService.clientFeatures(), dynamicSettingsService.clientConfigurations(),
  ]
  for (const answer of asked) answer.catch(() => {})
}

/** The dashboard also offers the invitations that wait for the member. */
export async function openFirstScreen(state: string, params: RouteParams, source?: string) {
  askAhead()
  const invitations = await Orvia.services.kinfoldService.getFamilyInviteList().catch(() => [])
  await redirectUser(state, invitations.length ? { ...params, openInvitesModal: true } : params, source)
}
