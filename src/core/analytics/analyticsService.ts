import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import { maskAddress } from '../reporting/maskAddress'
import { RestClient } from '../rest/client'
import type { RestAnswer } from '../rest/client'
import { storedSuperProperties } from './superProperties'
import type { EventProperties } from './superProperties'

/** Longer than this no event waits for the device's public address. */
const PATIENCE = 5_000

type BlacklistAnswer = RestAnswer & { data: { blacklist?: string[] } }

function client() {
  const own = Object.assign(new RestClient(), { baseUrl: Orvia.rootScope.analytics_service_base_url, suffix: '/' })
  own.addResponseInterceptor((_data, answer) => answer)
  return own
}

/** The platform's own analytics, beside the outside one. */
export class AnalyticsService {
  #blacklist?: Promise<BlacklistAnswer>
  #publicAddress?: Promise<string | undefined>
  #patience?: Promise<undefined>

  /** Names of events that must not be sent. Asked for once in a run, whatever comes of it. */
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

  /** `known` is of the session in which it happened; another one may have begun since. */
  async #post(properties: EventProperties, known: EventProperties) {
    const { detectBrowser } = await import('./late/detectBrowser')
    Object.assign(properties, detectBrowser(navigator.userAgent), { ip: await this.#askPublicAddress() })
    await client().one('analytics/track').withHeaders({ 'Content-Type': 'application/json' })
      .post({ ...properties, ...known })
  }

  #askPublicAddress() {
    // It answers `{ip}`, the address from which it was asked.
    const echo = Object.assign(new RestClient(), { baseUrl: configConstant.ADDRESS_ECHO_URL })
    this.#publicAddress ??= echo.one().forEverybody().get<{ ip?: string }>().then(({ ip }) => ip).catch(() => undefined)
    // An answer that comes late still goes with the events after it.
    this.#patience ??= new Promise((resolve) => { setTimeout(resolve, PATIENCE) })
    return Promise.race([this.#publicAddress, this.#patience])
  }
}

declare module '../orvia' {
  interface Services { analyticsService: AnalyticsService }
}
Orvia.service('analyticsService', () => new AnalyticsService())
