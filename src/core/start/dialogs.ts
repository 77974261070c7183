import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import { router } from '../router'

/** Closes the dialogs of a page that the member leaves with the browser's own buttons. */
export function closeDialogsOnBrowserBack() {
  // Closes them before the guard runs, which may take its time. Not for the first page: a dialog about a failed start may be open.
  router.transitionService.onStart({ from: (state) => !!state?.name }, (transition) => {
    const isByBrowser = transition.options().source === 'url'
    if (isByBrowser && !Orvia.rootScope.isAppFreezeModalOpened) Orvia.services.modalService.dismissAll()
  }, { priority: 200 })
}

/** Dialogs left over from the signed-in session close soon after sign-in shows. */
export function closeLeftoverDialogsAtSignIn() {
  const { ROUTE_STATES: { LOGIN }, templateUrls } = OV_CONSTANTS
  router.transitionService.onSuccess({ to: LOGIN, from: (state) => !!state?.name && state.name !== LOGIN }, () => {
    const { modalService } = Orvia.services
    const leftover = modalService.stack.at(-1)
    if (!leftover || leftover.options.templateUrl === templateUrls.throttleRequestsModal) return
    setTimeout(() => { if (modalService.stack.at(-1) === leftover) modalService.dismissTop() }, 1_000)
  })
}
