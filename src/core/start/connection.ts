import { RejectType } from '@uirouter/core'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import { plainParams, router } from '../router'

const { NO_CONNECTION, DASHBOARD } = OV_CONSTANTS.ROUTE_STATES

function wentOffline() {
  const { rootScope, services: { commonUtils, throttle } } = Orvia
  rootScope.isOnline = false
  const state = router.globals.current.name ?? ''
  const params = plainParams(router.globals.params)
  rootScope.previousState = { state, params }
  if (throttle.isEssentialApiFailing()) void commonUtils.goToState(NO_CONNECTION, {}, state, params)
  else throttle.openNoConnectionModalOnce()
}

async function cameOnline() {
  const { rootScope, services: { commonUtils, throttle } } = Orvia
  if (rootScope.isOnline) return
  rootScope.isOnline = true
  if (!throttle.isEssentialApiFailing()) return
  rootScope.appLoading = false
  await commonUtils.goBackToState(router.globals.params.params, DASHBOARD)
  location.reload()
}

export function watchPhoneConnection() {
  const { deviceService } = Orvia.services
  if (!deviceService.isMobileApp) return
  void deviceService.ready.then(() => {
    Orvia.rootScope.isOnline = true
    window.addEventListener('offline', wentOffline)
    window.addEventListener('online', () => { void cameOnline() })
  })
}

/** A screen whose files did not arrive: offline leads to the page that says so. */
export function watchFailedChanges() {
  router.stateService.defaultErrorHandler(() => {})
  router.transitionService.onError({}, async (transition) => {
    if (transition.error().type !== RejectType.ERROR || transition.to().name === NO_CONNECTION) return
    const { rootScope, services: { commonUtils, deviceService, throttle } } = Orvia
    commonUtils.captureException(transition.error().detail)
    if (deviceService.isMobileApp) return
    await throttle.refreshOnlineStatus()
    if (!rootScope.isOnline) {
      void commonUtils.goToState(NO_CONNECTION, {}, transition.from().name, plainParams(transition.params('from')))
    }
  })
}
