import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import { router } from '../router'

/** The browser's own back button also closes the dialog on top. */
export function closeDialogsOnBrowserBack() {
  let own = false
  // A change that the app itself started has no address source.
  router.transitionService.onStart({}, (transition) => { own = transition.options().source !== 'url' })
  window.addEventListener('popstate', () => {
    if (!own && !Orvia.rootScope.isAppFreezeModalOpened) Orvia.services.modalService.dismissTop()
    own = false
  })
}

/** Dialogs left over from the signed-in session close soon after sign-in shows. */
export function closeLeftoverDialogsAtSignIn() {
  const { LOGIN } = OV_CONSTANTS.ROUTE_STATES
  router.transitionService.onSuccess({ to: LOGIN, from: (state) => !!state?.name && state.name !== LOGIN }, () => {
    setTimeout(() => {
      if (!Orvia.rootScope.isAppFreezeModalOpened) Orvia.services.modalService.dismissTop()
    }, 1_000)
  })
}
