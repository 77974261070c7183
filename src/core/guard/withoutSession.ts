import { shownSince } from '../backBySteps'
import { OV_CONSTANTS } from '../constants/first'
import { leaveFor } from '../openPage'
import { Orvia } from '../orvia'
import { router } from '../router'
import { wantedPage } from './wantedPage'

/** Open to members and visitors alike, like what somebody has shared by a link. */
export const forEverybody = (name: string) => OV_CONSTANTS.STATES_WITH_OR_WITHOUT_AUTH.includes(name)
/** Open to visitors only, like sign-in and registration. */
export const forVisitorsOnly = (name: string) => OV_CONSTANTS.STATES_WITHOUT_AUTH.includes(name) && !forEverybody(name)
/** Nothing on it is of whoever is signed in: it may be for somebody else, like the page of a token. */
export const isNobodysPage = (name = '') => forEverybody(name) || name === 'jwt_login'

/**
 * The session has ended. A page that needs none opens without it, or stays with all that is typed there. False: this one needs
 * one.
 */
export function goOnWithoutSession(page = wantedPage()) {
  const { rootScope, services: { accountsService } } = Orvia
  const { current, transition } = router.globals
  // Whoever is in the midst of the registration has a session of their own.
  const isByLink = !current.name && !shownSince()
  if (!page || !(isNobodysPage(page.state) || (isByLink && forVisitorsOnly(page.state)))) return false

  accountsService.makeWay()
  // Whoever came here from a page of their own hears of it at sign-in, and so does who is on the way there.
  rootScope.hasSessionEnded = page.state === 'login' || !!rootScope.fromState?.name
  if (transition) {
    void leaveFor<string>(page.state, page.params, { reload: true, replace: true })
  } else {
    // The menu around it goes.
    rootScope.latestStateParams = { ...rootScope.latestStateParams! }
  }
  return true
}
