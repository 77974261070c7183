import { mayMove } from '../askToLeave'
import { OV_CONSTANTS } from '../constants/first'
import { isErrorPage, openInstead, startAnew } from '../guard/errorPages'
import { wantedPage } from '../guard/wantedPage'
import { withWayBack } from '../openPage'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { router } from '../router'
import type { ThrottleModalSettings } from '../settings/records'
import { belongTo } from '../storage/owners'

const { API_LIST_EXCLUDED_FROM_THROTTLE_FLOW, ESSENTIAL_APIS, ROUTE_STATES } = OV_CONSTANTS
const { HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION } = ROUTE_STATES
/** How long failures count together, and how long stored settings are trusted. */
export const THROTTLE_WINDOW = OV_CONSTANTS.TIME_INTERVAL_TO_COUNT_THROTTLE_ERRORS * 1_000

belongTo('device', 'totalCountOf5xxErrors', 'timeOfFirst5xxError')

const { rootScope } = Orvia
const apiPath = (url: string) => url.includes('/api/') ? url.slice(url.indexOf('/api/')) : url
const currentState = () => router.globals.current.name ?? ''

/**
 * Counts answers of an overloaded server, and distinguishes overload from a lost connection. A few failures show a
 * dialog each, more within THROTTLE_WINDOW freeze the app, and a failed essential API opens the high-volume page.
 */
export class Throttle {
  constructor(private services: Services) {}
  /** Status codes that count. Set at start, before the server's own list arrives. */
  #countedCodes: number[] = []
  #isModalOpen = false
  /** An essential API has failed, but no error page shows: the member has kept their page, or left the error page. */
  #isUntold = false
  #look?: Promise<boolean>
  #isExpected = (status: number) => this.services.commonUtils.getExpectedExceptionStatusCodes().includes(status)

  start() {
    this.#countedCodes = this.services.commonUtils.getExpectedExceptionStatusCodes()
    rootScope.statusOfEssentialAPIs = {}
    Orvia.listen('anonymousSettingAPIResponse', (settings) => this.#recountEarlyError(settings))
    router.transitionService.onSuccess({ from: (state) => isErrorPage(state?.name) }, () => { this.#isUntold = true })
  }

  /** `staysHere`: the request doesn't fill the page, so a lost connection opens a dialog and the page stays. */
  handleFailedStatus(status: number, url: string, staysHere = false) {
    void this.trackEssentialApiStatus(url, status)
    this.countFailedStatus(status, url, false, staysHere)
  }

  /** Calls whose overload opens no dialog. If a member waits for one of them, its screen has to show the failure. */
  isQuiet = (url: string) => API_LIST_EXCLUDED_FROM_THROTTLE_FLOW.includes(apiPath(url))

  countFailedStatus(status: number, url: string, isTold: boolean, staysHere: boolean) {
    const path = apiPath(url)
    if (!this.#countedCodes.includes(status) || this.isQuiet(url)) return
    // While an essential API fails, don't count its failures: `trackEssentialApiStatus`
    // handles them. If the error page shows, count no others either.
    const isToldAlready = this.isEssentialApiFailing() && (!this.#isUntold || ESSENTIAL_APIS.includes(path))
    if (isToldAlready) return
    // Without an answer the connection may be lost, so only count the failure if the platform answers
    // now. Unless `isTold`, `reportServerBusy` checks the connection before it opens a dialog.
    if (isTold && status <= 0) void this.lookOnce().then((isAnswering) => { if (isAnswering) this.countServerBusyError(isTold) })
    else this.countServerBusyError(isTold, staysHere)
  }

  async trackEssentialApiStatus(url: string, status: number) {
    const path = apiPath(url)
    if (!ESSENTIAL_APIS.includes(path)) return
    rootScope.statusOfEssentialAPIs[path] = status
    if (!this.#isExpected(status)) return
    const { isMobileApp } = this.services.deviceService
    const isFrozen = rootScope.isAppFreezeModalOpened
    // Pages only show once `appLoading` is true, the error page too.
    if (!isFrozen) rootScope.appLoading = true
    // An offline phone shows a dialog, not a page.
    this.#isUntold = isFrozen || (isMobileApp && !rootScope.isOnline)
    if (this.#isUntold) return

    if (!isMobileApp) await this.lookOnce()
    this.#isUntold = !mayMove()
    if (this.#isUntold) this.countServerBusyError()
    else if (rootScope.isOnline) {
      this.countServerBusyError(true)
      openInstead(HIGH_VOLUME_REQUESTS_ERROR_PAGE)
    } else this.goToNoConnection()
  }

  isEssentialApiFailing = () => Object.values(rootScope.statusOfEssentialAPIs).some(this.#isExpected)

  countServerBusyError(isTold = false, staysHere = false) {
    const { appStorage } = this.services
    const record = (failures?: number) => {
      if (isTold) this.storeServerBusyCount(failures)
      else void this.reportServerBusy(failures, staysHere)
    }
    const count = appStorage.get<number>('totalCountOf5xxErrors')
    if (count === undefined) return record()
    if (Date.now() >= appStorage.get('timeOfFirst5xxError', 0) + THROTTLE_WINDOW) {
      this.forgetServerBusyCount()
      return record()
    }

    this.restoreThrottleSettings()
    const { failure_threshold = NaN, throttle_feature_flag } = rootScope
    if (count + 1 <= failure_threshold) record(count)
    else if (count + 1 > failure_threshold && throttle_feature_flag && !rootScope.isAppFreezeModalOpened) this.#freeze()
    else record()
  }

  storeServerBusyCount(count = 0) {
    const { appStorage } = this.services
    appStorage.set('totalCountOf5xxErrors', count + 1)
    if (!appStorage.get('timeOfFirst5xxError')) appStorage.set('timeOfFirst5xxError', Date.now())
  }

  forgetServerBusyCount() {
    this.services.appStorage.remove('totalCountOf5xxErrors')
    this.services.appStorage.remove('timeOfFirst5xxError')
  }

  #freeze() {
    rootScope.isAppFreezeModalOpened = true
    const thaw = () => {
      rootScope.isAppFreezeModalOpened = false
      this.forgetServerBusyCount()
      // If the app was frozen before its first page opened, start it anew.
      if (!currentState() || !rootScope.appLoading) startAnew()
    }
    this.services.commonUtils.throttleModal('timer').result.then(thaw, thaw)
  }

  /** Counts a failure from before the settings arrived once more, as only now it can freeze the app. */
  #recountEarlyError(settings?: ThrottleModalSettings) {
    if (!settings?.throttle_feature_flag || !rootScope.isCountOfPreExisting5xxError) return
    rootScope.isCountOfPreExisting5xxError = false
    this.countServerBusyError(true)
  }

  /** After a reload, restores the last known thresholds until the settings arrive. */
  restoreThrottleSettings() {
    const { appStorage } = this.services
    const stored = appStorage.get<ThrottleModalSettings>('throttleSettings')
    if (rootScope.throttle_feature_flag !== undefined || !stored) return
    if (Date.now() < appStorage.get('timeOfSavingThrottleSettings', 0) + THROTTLE_WINDOW) {
      const { throttle_feature_flag, failure_threshold, recovery_timeout } = stored
      Object.assign(rootScope, { throttle_feature_flag, failure_threshold, recovery_timeout })
    } else {
      appStorage.remove('throttleSettings')
      appStorage.remove('timeOfSavingThrottleSettings')
    }
  }

  async reportServerBusy(count?: number, staysHere = false) {
    this.restoreThrottleSettings()
    const knowsStatus = this.services.deviceService.isMobileApp || currentState() === NO_CONNECTION
    if (!knowsStatus) await this.lookOnce()
    if (rootScope.isOnline) this.openThrottleModalOnce(count)
    else if (knowsStatus || staysHere || !mayMove()) this.openNoConnectionModalOnce()
    else this.goToNoConnection()
  }

  openThrottleModalOnce(count?: number) {
    const isTold = rootScope.isAppFreezeModalOpened || rootScope.isNoConnectionModalOpen || this.#isModalOpen
      || [HIGH_VOLUME_REQUESTS_ERROR_PAGE, NO_CONNECTION].includes(currentState())
    if (isTold) return
    this.#isModalOpen = true
    const dismissed = () => {
      this.#isModalOpen = false
      this.storeServerBusyCount(count)
      if (rootScope.throttle_feature_flag === undefined) rootScope.isCountOfPreExisting5xxError = true
    }
    this.services.commonUtils.throttleModal().result.then(dismissed, dismissed)
  }

  /** Returns whether the platform answers. Only browsers set `isOnline` by it: on phones the phone's own events do. */
  async refreshOnlineStatus() {
    const isAnswering = await this.services.commonUtils.isUserOnline().catch(() => false)
    if (!this.services.deviceService.isMobileApp) rootScope.isOnline = isAnswering
    return isAnswering
  }
  /** Runs `refreshOnlineStatus` once for failures that come together, to spare the servers. */
  lookOnce = () => this.#look ??= this.refreshOnlineStatus().finally(() => { this.#look = undefined })

  openNoConnectionModalOnce() {
    if (rootScope.isNoConnectionModalOpen || currentState() === NO_CONNECTION) return
    this.services.commonUtils.openNoConnectionModal()
  }

  goToNoConnection() {
    if (currentState() === NO_CONNECTION) return
    const { state, params } = wantedPage() ?? {}
    openInstead(NO_CONNECTION, withWayBack(NO_CONNECTION, {}, { back: state, params }))
  }
}

declare module '../orvia' {
  interface Services { throttle: Throttle }
  interface AppEvents {
    anonymousSettingAPIResponse: [settings?: ThrottleModalSettings]
  }
  interface RootScope {
    statusOfEssentialAPIs: Record<string, number>
    throttle_feature_flag?: boolean
    failure_threshold?: number
    recovery_timeout?: number
    expected_exception_status_codes?: number[]
    /** A failure was counted before the settings were known. */
    isCountOfPreExisting5xxError?: boolean
  }
}
Orvia.service('throttle', (services) => new Throttle(services))
