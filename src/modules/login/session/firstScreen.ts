import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'

/** Opens the wanted screen; on the dashboard it draws the dashboard anew. */
export function redirectUser(state: string, params: RouteParams = {}, source?: string) {
  const isKnown = !!router.stateRegistry.get(state)
  if (isKnown && Orvia.services.commonUtils.isDashboard(router.globals.current.name)) {
    if (source !== 'onboardingVideoModal') void router.stateService.go('dashboard', {}, { reload: true, inherit: false })
    return
  }
  void router.stateService.go(isKnown ? state : 'dashboard', params, { reload: true })
}

/** The dashboard also offers the invitations that wait for the member. */
export async function openFirstScreen(state: string, params: RouteParams, source?: string) {
  const invitations = await Orvia.services.kinfoldService.getFamilyInviteList().catch(() => [])
  redirectUser(state, invitations.length ? { ...params, openInvitesModal: true } : params, source)
}
