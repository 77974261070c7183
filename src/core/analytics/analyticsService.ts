import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import { maskAddress } from '../reporting/maskAddress'
import { RestClient } from '../rest/client'
import type { RestAnswer } from '../rest/client'
import { storedSuperProperties } from './superProperties'
import type { EventProperties } from './superProperties'

/** Events wait at most this long for the device's public address. */
const PATIENCE = 5_000

type BlacklistAnswer = RestAnswer & { data: { blacklist?: string[] } }

function client() {
  const own = Object.assign(new RestClient(), { baseUrl: Orvia.rootScope.analytics_service_base_url, suffix: '/' })
  own.addResponseInterceptor((_data, answer) => answer)
  return own
}

/** The platform's own analytics service, used beside `$mixPanel`. */
export class AnalyticsService {
  #blacklist?: Promise<BlacklistAnswer>
  #publicAddress?: Promise<string | undefined>
  #patience?: Promise<undefined>

  /** Names of events that must not be sent. A failed request isn't repeated. */
  getBlacklist = () => this.#blacklist ??= client().one('analytics/blacklist').forEverybody().get<BlacklistAnswer>()

  trackEvent(name: string, properties: EventProperties = {}) {
    Object.assign(properties, {
      name,
      'Screen Width': screen.width,
      'Screen Height': screen.height,
      'Current URL': maskAddress(location.href),
      'Initial Referrer': maskAddress(document.referrer),
      app: Orvia.rootScope.appName,
    })
    this.#post(properties, storedSuperProperties()).catch(() => {})
  }

  /** `known` holds the super properties at the time of the event: the session may have changed since. */
  async #post(properties: EventProperties, known: EventProperties) {
    const { detectBrowser } = await import('./late/detectBrowser')
    Object.assign(properties, detectBrowser(navigator.userAgent), { ip: await this.#askPublicAddress() })
    await client().one('analytics/track').withHeaders({ 'Content-Type': 'application/json' })
      .post({ ...properties, ...known })
  }

  #askPublicAddress() {
    // ADDRESS_ECHO_URL answers `{ip}`, the caller's public address.
    const echo = Object.assign(new RestClient(), { baseUrl: configConstant.ADDRESS_ECHO_URL })
    this.#publicAddress ??= echo.one().forEverybody().get<{ ip?: string }>().then(({ ip }) => ip).catch(() => undefined)
    // An address that arrives after PATIENCE still goes with later events.
    this.#patience ??= new Promise((resolve) => { setTimeout(resolve, PATIENCE) })
    return Promise.race([this.#publicAddress, this.#patience])
  }
}

declare module '../orvia' {
  interface Services { analyticsService: AnalyticsService }
}
Orvia.service('analyticsService', () => new AnalyticsService())
