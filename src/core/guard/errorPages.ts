import { OV_CONSTANTS } from '../constants/first'
import { leaveFor } from '../openPage'
import type { Page, ParamsOf } from '../openPage'
import { Orvia } from '../orvia'
import { router } from '../router'

const { HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION, SERVER_ERROR } = OV_CONSTANTS.ROUTE_STATES

/** Error pages show in place of a page that can't be shown. */
export const isErrorPage = (state = '') =>
  ([HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION, SERVER_ERROR] as string[]).includes(state)

/**
 * Opens an error page in place of the failed page, so that "Back" doesn't lead there
 * again. If the failed page has no history entry yet, the error page gets a new one.
 */
export function openInstead<Name extends string>(
  page: Page<Name>, params?: ParamsOf<Name>, change = router.globals.transition?.options(),
) {
  void leaveFor(page, params, { replace: !change || change.source === 'url' || change.location === 'replace' })
}
export const openServerError = () => openInstead(SERVER_ERROR)

/** Reloads the app on the page that the member wanted, not on the error page. */
export function startAnew() {
  const { previousState } = Orvia.rootScope
  if (previousState && isErrorPage(router.globals.current.name)) {
    history.replaceState(null, '', router.stateService.href(previousState.state, previousState.params))
  }
  location.reload()
}
