import { OV_CONSTANTS } from '../constants/first'
import { leaveFor } from '../openPage'
import type { Page, ParamsOf } from '../openPage'
import { Orvia } from '../orvia'
import { router } from '../router'

const { HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION, SERVER_ERROR } = OV_CONSTANTS.ROUTE_STATES

/** Error pages stand in for a page that can't be shown; `previousState` keeps which one. */
export const isErrorPage = (state = '') =>
  ([HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION, SERVER_ERROR] as string[]).includes(state)

/**
 * In the history an error page takes the place of the one that can't be shown, for "back" would only lead there again. While
 * that is still opening, its place is that of the page before, which stays.
 */
export function openInstead<Name extends string>(
  page: Page<Name>, params?: ParamsOf<Name>, change = router.globals.transition?.options(),
) {
  void leaveFor(page, params, { replace: !change || change.source === 'url' || change.location === 'replace' })
}
export const openServerError = () => openInstead(SERVER_ERROR)

/** Loads the app anew, and with it the page that the member wanted. */
export function startAnew() {
  const { previousState } = Orvia.rootScope
  if (previousState && isErrorPage(router.globals.current.name)) {
    history.replaceState(null, '', router.stateService.href(previousState.state, previousState.params))
  }
  location.reload()
}
