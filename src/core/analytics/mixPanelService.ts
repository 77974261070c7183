import { OV_CONSTANTS } from '../constants/first'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import type { RouteParams, RouteState } from '../routes'
import { storedSuperProperties } from './superProperties'
import type { EventProperties } from './superProperties'

/** Events that are not sent, unless the server keeps a list of its own. */
const BLACKLIST = ['Login Page - Login Page - Clicked Email', 'Login Page - Login Page - Clicked Password']

const { rootScope } = Orvia
/** Velmont puts page and section before every event name. */
const isVelmont = () => THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.VELMONT

export class MixPanelService {
  constructor(private services: Services) {}
  #ofPlatform?: string[]

  /** `withPrefix` puts `pageName` and `sectionName` before the name, by default those of the current page. */
  trackEvent(
    name: string, properties: EventProperties = {}, withPrefix = false, pageName?: string, sectionName?: string,
  ) {
    if (!name || this.#isUnseen()) return
    const page = pageName || rootScope.mixpanelPageName
    const section = sectionName || rootScope.mixpanelSectionName
    const fullName = isVelmont() || withPrefix ? [page, section, name].filter(Boolean).join(' - ') : name
    const ofGuest = this.services.appStorage.get('is_guest_session', false) ? storedSuperProperties() : {}
    void this.#dispatch(fullName, { ...properties, ...ofGuest, ...this.#flagProperties() })
  }

  /** Reports that a page has opened, if `pageEvents` has an event for it. */
  trackPageLoad({ name }: Pick<RouteState, 'name'>, params: RouteParams) {
    const { toPlatform, toLibrary } = this.#destinations()
    if (params.skipPageEvent || this.#isUnseen() || !toPlatform && !toLibrary) return
    import('./late/pageEvents').then(({ pageEvents }) => {
      const { event, properties } = pageEvents[name] ?? {}
      if (!event) return
      void this.#dispatch(event, properties && {
        ...Object.fromEntries(Object.entries(properties).map(([param, property]) => [property, params[param]])),
        ...this.#flagProperties(),
      })
    }, () => {})
  }

  /** An administrator who acts as the member sends no events. */
  #isUnseen = () => !!this.services.appStorage.get('isAdminImpersonation')

  #flagProperties = () => Object.fromEntries(
    Object.entries(this.services.$featureFlags.fetchedFeatureFlags).map(([name, value]) => [`flag:${name}`, value]))

  /** Whether events go to the platform, and to the library. With `enable_analytics_service` each has its own switch. */
  #destinations() {
    const { enable_analytics_service, send_events_to_analytics, send_events_to_mixpanel } = rootScope
    return {
      toPlatform: enable_analytics_service && send_events_to_analytics,
      toLibrary: this.services.$mixPanel.isOn && (!enable_analytics_service || send_events_to_mixpanel),
    }
  }

  async #dispatch(name: string, properties?: EventProperties) {
    const { toPlatform, toLibrary } = this.#destinations()
    if (!toPlatform && !toLibrary) return
    // Events are sent later, when the caller may have changed `properties`, so copy them.
    const reported = properties && JSON.parse(JSON.stringify(properties)) as EventProperties
    // Don't `await` a blacklist that has already loaded: events sent right before sign-out would lose their member.
    const blacklist = rootScope.enable_analytics_service ? this.#ofPlatform ?? await this.#askBlacklist() : BLACKLIST
    if (blacklist.includes(name)) return
    const { $mixPanel, analyticsService } = this.services
    if (toPlatform) analyticsService.trackEvent(name, { ...reported })
    if (toLibrary) $mixPanel.track(name, reported)
  }

  async #askBlacklist() {
    return this.#ofPlatform = await this.services.analyticsService.getBlacklist()
      .then(({ data }) => data.blacklist ?? BLACKLIST).catch(() => BLACKLIST)
  }
}

declare module '../orvia' {
  interface Services { mixPanelService: MixPanelService }
  interface RootScope {
    mixpanelPageName?: string
    mixpanelSectionName?: string
  }
}
Orvia.service('mixPanelService', (services) => new MixPanelService(services))
