import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import type { ApiError } from '../rest/client'
import { needsUpdate } from '../rest/openUpdateModal'

/** Fetches the anonymous settings at start; the screens show once they are there. */
export class AppLoading {
  constructor(private services: Services) {}
  #retries = 0

  waiting() {
    const { deviceService, networkService, throttle } = this.services
    if (!deviceService.isMobileApp || networkService.online) return void this.loadAnonymousSettings()
    // Started offline: the screens need the settings, so wait for a connection.
    throttle.openNoConnectionModalOnce()
    window.addEventListener('online', () => this.waiting(), { once: true })
  }

  /** Tries a few times. An overload, a lost connection and an outdated app have dialogs of their own. */
  async loadAnonymousSettings() {
    const { commonUtils, dynamicSettingsService } = this.services
    const expected = commonUtils.getExpectedExceptionStatusCodes()
    try {
      await dynamicSettingsService.anonymousDynamicSettings()
      Orvia.rootScope.appLoading = true
    } catch (error) {
      const { status } = error as ApiError
      if (expected.includes(status) || needsUpdate(status)) return
      if (this.#retries === OV_CONSTANTS.MAX_RETRY) this.#giveUp()
      else if (!Orvia.rootScope.appLoading) {
        this.#retries++
        this.waiting()
      }
    }
  }

  #giveUp() {
    const { rootScope } = Orvia
    rootScope.isApiFailureModalOpen = true
    rootScope.appLoading = true
    const closed = () => { rootScope.isApiFailureModalOpen = false }
    this.services.commonUtils.openApiFailureModal().result.then(closed, closed)
  }
}

declare module '../orvia' {
  interface Services { appLoading: AppLoading }
}
Orvia.service('appLoading', (services) => new AppLoading(services))
