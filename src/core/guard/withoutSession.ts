import { shownSince } from '../backBySteps'
import { OV_CONSTANTS } from '../constants/first'
import { leaveFor } from '../openPage'
import { Orvia } from '../orvia'
import { router } from '../router'
import { wantedPage } from './wantedPage'

/** Open to members and visitors alike, like what somebody has shared by a link. */
export const forEverybody = (name: string) => OV_CONSTANTS.STATES_WITH_OR_WITHOUT_AUTH.includes(name)
export const forVisitorsOnly = (name: string) => OV_CONSTANTS.STATES_WITHOUT_AUTH.includes(name) && !forEverybody(name)
/** Pages that show nothing of the signed-in member, as they may be meant for somebody else. */
export const isNobodysPage = (name = '') => forEverybody(name) || name === 'jwt_login'

/**
 * Called when the session has ended. A page that needs no session opens, or
 * stays with all that is typed on it. Returns false if the page needs a session.
 */
export function goOnWithoutSession(page = wantedPage()) {
  const { rootScope, services: { accountsService } } = Orvia
  const { current, transition } = router.globals
  // A registration under way needs its own session, so a visitors' page only goes on without one if a link has just opened it.
  const isByLink = !current.name && !shownSince()
  if (!page || !(isNobodysPage(page.state) || (isByLink && forVisitorsOnly(page.state)))) return false

  accountsService.makeWay()
  // Sign-in says that the session has ended if the member came from another page, or is on the way to sign-in.
  rootScope.hasSessionEnded = page.state === 'login' || !!rootScope.fromState?.name
  if (transition) {
    void leaveFor<string>(page.state, page.params, { reload: true, replace: true })
  } else {
    // A new object makes header, menu and tabs redraw, now for a visitor.
    rootScope.latestStateParams = { ...rootScope.latestStateParams! }
  }
  return true
}
