/*
 * Puts the phone's indoor maps in front of the app and turns what they send back into page
 * changes. While the maps are in front, a broadcast signal keeps the idle sign-out paused, so a
 * path that raises it has to lower it again on an answer or a failure. Answers come by callback
 * while the app is alive, or as a pending result when it resumes, and both normally end in the
 * same dispatcher. Opening and navigating compare the route before and after waiting, so that a
 * late result does not pull members off a page they have since opened.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { Resume, WayfindingAnswer, WayfindingError, WayfindingOptions } from '@/core/native/bridge'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { sameSession } from '@/core/storage/sameSession'
import { translate } from '@/core/texts/texts'
import { buildingMaps, isSameSite, tellFailure } from './buildingMaps'
import type { ParkingSpot } from './gozioLocationService'
import type { IndoorMapDetails } from './placeRecords'

const { APP_ROUTES: { GOZIO: STATES }, GOZIO: { APP_ACTIONS } } = OV_CONSTANTS
type MapScreen = 'showMap' | 'startNavigation' | 'saveParkingSpot'

const CANCELLED = 'Cancelled'
const LEADS_ELSEWHERE: string[] = [
  APP_ACTIONS.SHOW_POI, APP_ACTIONS.SHOW_SITE, APP_ACTIONS.STOP_NAVIGATION, APP_ACTIONS.SEARCH, APP_ACTIONS.NAVIGATE,
]
/** Milliseconds that the maps need to locate the phone. */
const SETTLING = 3000

/** Opens the phone's indoor maps over the app, and carries out what members choose there. */
export class GozioMapService {
  constructor(private services: Services) {
    void services.deviceService.ready.then((shell) => shell.on('resume', this.#resume))
  }

  startGozioApp = async (details: IndoorMapDetails) => {
    const { current } = router.globals
    const isNavigation = current.name === STATES.INDOOR_MAP_NAVIGATION
    const isOpen = await (isNavigation ? this.#open('startNavigation', details) : this.#open('showMap', details, { title: details.name }))
    // `#open` has already told the member about the failure. They may have left while the maps
    // were opening, and going back would then replace the wrong page.
    if (!isOpen && router.globals.current === current) this.#goBack()
  }
  startGozioAppWithSaveParking = (details: IndoorMapDetails) => this.#open('saveParkingSpot', details)
  /**
   * Passes its own answer handler, so whatever the maps report here only resumes the idle sign-out
   * and leaves the current page open.
   */
  startNavigationToParking = ({ placeId, x, y }: ParkingSpot, details: IndoorMapDetails) =>
    this.#open('startNavigation', details, { placeId: placeId!, x: Number(x), y: Number(y) }, () => this.#setInFront(false))

  #options = ({ default_place_id, places_json }: IndoorMapDetails): WayfindingOptions => ({
    placesJsonString: places_json, language: this.services.commonUtils.getCurrentLanguageCode().slice(0, 2), placeId: default_place_id,
  })
  /** Pauses the idle sign-out while the maps are in front. */
  #setInFront(isInFront: boolean) { Orvia.broadcast('usingSdk', isInFront) }

  /**
   * `special` is spread last, so its `placeId` wins over the place's default one. A first
   * `Cancelled` opens the same screen once more, and `isRetry` keeps a second one from looping. If
   * there are no maps at all, the `!` access throws into the same catch, so callers get `false`
   * rather than a rejection.
   */
  async #open(
    screen: MapScreen, details: IndoorMapDetails, special: Partial<WayfindingOptions> = {},
    onAnswer: (answer: WayfindingAnswer) => void = this.#dispatch, isRetry = false,
  ): Promise<boolean> {
    this.#setInFront(true)
    try {
      await (await buildingMaps())![screen]({ ...this.#options(details), ...special }, onAnswer)
      return true
    } catch (error) {
      if ((error as WayfindingError).error === CANCELLED && !isRetry) return this.#open(screen, details, special, onAnswer, true)
      this.#setInFront(false)
      tellFailure({ error: translate('Oops. Something went wrong.') })
      return false
    }
  }

  /** Replaces the page. Otherwise the phone's "Back" would open the map again. */
  #goBack() { void leadBack(STATES.EXPLORE, {}, { replace: true }) }
  #goTo(state: string, params: RouteParams) {
    void openPage(state, params)
  }
  #explore(triggerSearch: boolean) { this.#goTo(STATES.EXPLORE, { triggerSearch }) }
  #showPlace(placeId?: string) { this.#goTo(STATES.PLACE_DETAIL, { placeId, destinationReached: false }) }

  #dispatch = (answer: WayfindingAnswer): void => {
    this.#setInFront(false)
    const { action, placeId, type, x, y } = answer
    // A dialog that opened the map would cover the next page.
    if (LEADS_ELSEWHERE.includes(action)) this.services.modalService.dismissAll()
    switch (action) {
      case APP_ACTIONS.SHOW_POI: case APP_ACTIONS.SHOW_SITE: case APP_ACTIONS.STOP_NAVIGATION: return this.#showPlace(placeId)
      case APP_ACTIONS.SEARCH: return this.#explore(true)
      case APP_ACTIONS.NAVIGATE: return void this.#navigate(String(placeId))
      // Stays on the page. Without a campus the service shows its own message and resolves, so the
      // catch is for rejected requests.
      case APP_ACTIONS.SAVE_PARKING: return void this.services.gozioLocationService.saveParkingSpot({ placeId, x, y })
        .catch((error) => tellFailure(error, true))
      case APP_ACTIONS.RESUME: return this.#resume(answer)
      default: if (type !== 'saveParkingSpot') this.#goBack()
    }
  }

  /** Navigates with the indoor maps on the campus, elsewhere with a maps app. */
  async #navigate(placeId: string) {
    const { commonUtils, placeService } = this.services
    const isSameMember = sameSession()
    const { current } = router.globals
    // False once the session or the route has changed. It is asked again after each wait below,
    // because any of them can outlast the page.
    const isHere = () => isSameMember() && router.globals.current === current
    let details: IndoorMapDetails
    try {
      details = await placeService.getIndoorMapDetails(placeId)
    } catch (error) {
      if (!isHere()) return
      tellFailure(error)
      return this.#explore(false)
    }
    await new Promise((settled) => setTimeout(settled, SETTLING))
    if (!isHere()) return
    let isNavigating = false
    try {
      const wayfinding = await buildingMaps()
      const { isOnSite, placeId: site } = await wayfinding!.getLocation()
      if (!isHere()) return
      if (isOnSite && isSameSite(site, details.parent_site_id)) {
        this.#setInFront(true)
        // Lets the catch tell a failed navigation from a failed look for the member: the first
        // opens the explore page plainly, the second opens it with the search.
        isNavigating = true
        // The `await` keeps a rejection inside this `try`; a bare `return` would let it bypass the
        // catch.
        return await wayfinding!.startNavigation(this.#options(details), this.#dispatch)
      }
    } catch (error) {
      // Comes before the page check. Otherwise the sign-out would stay paused for a member who has
      // moved on.
      if (isNavigating) this.#setInFront(false)
      if (!isHere()) return
      tellFailure(error)
      return this.#explore(!isNavigating)
    }
    // Reached when the member is not on the place's campus. The place's page opens even if there
    // is no location to hand to a maps app.
    const [place] = details.locations
    if (place) void commonUtils.openMapsModal(place.latitude, place.longitude)
    this.#showPlace(placeId)
  }

  /** Android may end the app while the maps are in front. Their answer then comes as `pendingResult` when it resumes. */
  #resume = ({ pendingResult }: Resume) => {
    if (!pendingResult) return
    this.#setInFront(false)
    const { pluginServiceName, pluginStatus, result } = pendingResult
    if (pluginServiceName !== 'Gozio') return
    if (pluginStatus !== 'Error') return this.#dispatch(result as WayfindingAnswer)
    tellFailure(result)
    this.#explore(false)
  }
}

declare module '@/core/orvia' {
  interface Services { gozioMapService: GozioMapService }
}
Orvia.service('gozioMapService', (services) => new GozioMapService(services))
