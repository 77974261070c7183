import { Rejection, RejectType } from '@uirouter/core'
import { mayMove } from '../askToLeave'
import { OV_CONSTANTS } from '../constants/first'
import { openInstead, startAnew } from '../guard/errorPages'
import { leadBack, withWayBack } from '../openPage'
import { Orvia } from '../orvia'
import { router } from '../router'

const { NO_CONNECTION, DASHBOARD } = OV_CONSTANTS.ROUTE_STATES

function wentOffline() {
  const { rootScope, services: { throttle } } = Orvia
  rootScope.isOnline = false
  if (throttle.isEssentialApiFailing() && mayMove()) throttle.goToNoConnection()
  else throttle.openNoConnectionModalOnce()
}

/** Reloads the app. On the no-connection page, first goes back to the page before. */
export async function startAfresh() {
  Orvia.rootScope.appLoading = false
  if (router.globals.current.name === NO_CONNECTION) {
    await leadBack(DASHBOARD, {}, { replace: true }).catch(() => {})
    // The guard may redirect. Wait for that, or the reload would open the old page again.
    await router.globals.transition?.promise.catch(() => {})
  }
  startAnew()
}

function cameOnline() {
  const { rootScope, services: { throttle } } = Orvia
  if (rootScope.isOnline) return
  rootScope.isOnline = true
  if (throttle.isEssentialApiFailing() && mayMove()) void startAfresh()
}

export function watchPhoneConnection() {
  const { deviceService, networkService } = Orvia.services
  if (!deviceService.isMobileApp) return
  Orvia.rootScope.isOnline = networkService.online
  void deviceService.ready.then(() => {
    window.addEventListener('offline', wentOffline)
    window.addEventListener('online', cameOnline)
  })
}

/** When a page can't open because the member is offline, the no-connection page opens. */
export function watchFailedChanges() {
  // Rejections are normal: a change was refused, or another one began. Any other error happened while a page opened.
  router.stateService.defaultErrorHandler((error: unknown) => {
    if (!(error instanceof Rejection)) Orvia.services.commonUtils.captureException(error)
  })
  router.transitionService.onError({}, async (transition) => {
    if (transition.error().type !== RejectType.ERROR || transition.to().name === NO_CONNECTION) return
    const { rootScope, services: { commonUtils, deviceService, throttle } } = Orvia
    commonUtils.captureException(transition.error().detail)
    if (deviceService.isMobileApp) return
    await throttle.refreshOnlineStatus()
    if (!rootScope.isOnline) {
      const wayBack = { back: transition.from().name, params: transition.params('from') }
      openInstead(NO_CONNECTION, withWayBack(NO_CONNECTION, {}, wayBack), transition.options())
    }
  })
}
