import { OV_CONSTANTS } from '../constants/first'
import { leaveFor } from '../openPage'
import { Orvia } from '../orvia'
import { router } from '../router'

const { HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION, SERVER_ERROR } = OV_CONSTANTS.ROUTE_STATES

/** They stand in for a page that can't be shown; `previousState` keeps which one. */
export const isErrorPage = (state = '') =>
  ([HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION, SERVER_ERROR] as string[]).includes(state)

/** In the history it takes the place of the page that failed, for "back" would only lead into the failure again. */
export function openServerError() {
  const change = router.globals.transition
  const isInAddress = !change || change.options().source === 'url'
  void leaveFor(SERVER_ERROR, {}, { replace: isInAddress })
}

/** Loads the app anew, and with it the page that the member wanted. */
export function startAnew() {
  const { previousState } = Orvia.rootScope
  if (previousState && isErrorPage(router.globals.current.name)) {
    history.replaceState(null, '', router.stateService.href(previousState.state, previousState.params))
  }
  location.reload()
}
