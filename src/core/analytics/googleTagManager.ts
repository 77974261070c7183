/*
 * Translates the app's event names into those of each container and puts them into a shared queue.
 * `init` must come before `trackEvent`, since without containers events are dropped. A container's
 * script is added only when its first known event occurs, so visits without a conversion load
 * nothing.
 */
import { OV_CONSTANTS } from '../constants/first'
import { THEME_CONSTANTS } from '../edition'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import { maskAddress } from '../reporting/maskAddress'
import { addScript, orders, OUTSIDE_ADDRESSES } from './outsideScripts'

interface GtmContainer {
  /** Id of the container; without one it isn't used. */
  gaKey: string
  /** `key` is the event's name in the app, `value` its name in the container. */
  eventMap: { key: string, value: string }[]
}

const CONVERSIONS = [
  'reRoutedToLoginFromExternalFacilityProfileLink',
  'hitUrgentCareReserveSpot',
  'bookedUrgentCareAppFromExternalRedirect',
]
/**
 * In other editions the list is empty, and `trackEvent` does nothing.
 */
const containers: GtmContainer[] = THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.THEME_NAME.VELMONT
  ? [{ gaKey: configConstant.TAG_MANAGER_ID, eventMap: CONVERSIONS.map((key) => ({ key, value: key })) }] : []

/** Reports conversions of outside campaigns. */
export class GoogleTagManager {
  #containers: GtmContainer[] = []
  readonly #started = new Set<GtmContainer>()

  init(configured: GtmContainer[]) { this.#containers = configured.filter(({ gaKey }) => gaKey) }

  trackEvent(eventKey: string) {
    for (const container of this.#containers) {
      const event = container.eventMap.find(({ key }) => key === eventKey)?.value
      if (!event) continue
      // Starting comes first, so that the container's start entry precedes its event in the queue.
      if (!this.#started.has(container)) this.#start(container)
      orders().push({ event, page_location: maskAddress(location.href) })
    }
  }

  #start(container: GtmContainer) {
    // Remembers the container itself, so later events don't add its script again.
    this.#started.add(container)
    orders().push({ 'gtm.start': Date.now(), event: 'gtm.js' })
    addScript(OUTSIDE_ADDRESSES.tagManager, container.gaKey)
  }
}

declare module '../orvia' {
  interface Services { $googleTagManager: GoogleTagManager }
}
Orvia.service('$googleTagManager', () => {
  const manager = new GoogleTagManager()
  manager.init(containers)
  return manager
})
