/*
 * Lists places for whichever route is open and reports the member's clicks. The route name picks
 * fixed query flags and the route parameters pick category, parent and grouping; both meet in
 * `findPlaces`, which `endlessList` calls with a page number. Every page awaits the same `member`
 * promise, so the position is looked up once per visit. `vm.search` is the text being typed and
 * reaches a request only after `restart` copies it to `vm.asked`. The computed `sites` regroups
 * the loaded rows by campus.
 */
import { computed, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { endlessList } from '@/core/loading/endlessList'
import type { ListPage } from '@/core/loading/endlessList'
import { openAddress } from '@/core/native/openAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { chooseSort } from '../modals/chooseSort'
import type { MeasuredPlace, Place, PlaceQuery } from '../placeRecords'
import { hasMiles, measured, realAddress, whereabouts } from '../whereabouts'

const {
  APP_ROUTES: { GOZIO: STATES }, GROUPING_IDS, LOCATION_CATEGORY, NAVIGATOR_MIXPANEL_TEXT, SORT_OPTIONS,
} = OV_CONSTANTS
/**
 * Grouped lists ask for this many places at once and report no next page, so later rows can't slip
 * into campus sections already on screen.
 */
const WHOLE_LIST = 2000
const SHORTEST_SEARCH = 2
/**
 * Routes that aren't listed give `undefined`, which adds nothing when spread into the request.
 * Listed routes also ignore `displayText` and take their title from the route name.
 */
const KINDS: Record<string, PlaceQuery | undefined> = { indoor_map_list: { indoor_map: true }, save_my_spot: { save_my_spot: true } }

/** Places of one kind on the client's campuses, sorted by campus if there is a `groupingId`. */
export function PlacesCtrl({ commonUtils, deviceService, gozioService, mixPanelService }: Services, { params }: ScreenInputs) {
  const { displayText, groupingId, icon, locationCategory, parentId, textRaw = '' } = params as Record<string, string | undefined>
  const screen = router.globals.current.name!
  const event = `${NAVIGATOR_MIXPANEL_TEXT} - ${textRaw} - `
  const isMapList = screen === 'indoor_map_list'
  // Lets `measured` stop between two batches of phone requests once the member has left.
  let isHere = true
  onScopeDispose(() => { isHere = false })
  const member = whereabouts()
  // The key separates the lists: `valet_list` with only grouping 7 gives `valet_list,7,,`. The
  // callback keeps `asked`, not `search`, so half-typed text isn't restored. It reads `vm`,
  // declared below, so it must not run before that.
  const left = rememberPlace([screen, groupingId, locationCategory, parentId].join(),
    (): { search: string, sort?: string } => ({ search: vm.asked, sort: vm.sort }))

  const vm = reactive({
    title: !KINDS[screen] && displayText ? displayText : commonUtils.getTranslatedTitle(screen),
    icon, defaultIcon: screen === 'valet_list' ? 'icon-car' : 'icon-info', isGrouped: !!groupingId,
    search: left?.search ?? '',
    asked: left?.search ?? '',
    sort: left?.sort as string | undefined,
    isLocated: false,
    places: endlessList(findPlaces),
    /** Places by campus. A section is open unless its name is in `closed`. */
    sites: computed((): { name: string, places: MeasuredPlace[] }[] => {
      const places = new Map<string, MeasuredPlace[]>()
      for (const place of vm.places.rows) {
        // Places without a campus share the section named '', which sorts first.
        const name = place.parent_site?.name ?? ''
        places.set(name, [...places.get(name) ?? [], place])
      }
      // Map keys are unique, so the comparison never meets equal names.
      return [...places].sort(([a], [b]) => a < b ? -1 : 1).map(([name, own]) => ({ name, places: own }))
    }),
    closed: new Set<string>(),
    find, toggleSite, open, openSpot, distanceOf,
    clear: () => mixPanelService.trackEvent(`${event}Clicked x`),
    async chooseOrder() {
      // Set the order before `restart`, because `findPlaces` reads `vm.sort` for its request.
      vm.sort = await chooseSort(vm.sort, [SORT_OPTIONS.DISTANCE, SORT_OPTIONS.ALPHABET])
      restart()
    },
    goBack: () => { void leadBack(STATES.EXPLORE) },
  })

  async function findPlaces(page: number): Promise<ListPage<MeasuredPlace>> {
    // Keep this await ahead of any use of `vm`: `findPlaces` is handed over while `vm` is still
    // being built.
    const at = await member
    vm.isLocated = at.latitude !== undefined
    if (vm.asked) {
      mixPanelService.trackEvent(event + (locationCategory === LOCATION_CATEGORY.HOSPITAL
        ? 'Searched for Hospitals' : `Searched in Search ${textRaw} Field`))
    }
    const { next, results } = await gozioService.getPlaceList({
      ...at, ...KINDS[screen], search: vm.asked || undefined, sort: vm.sort, page, grouping_id: groupingId || undefined,
      location_category: locationCategory || undefined, parent_id: parentId, page_size: groupingId ? WHOLE_LIST : undefined,
    }).finally(() => deviceService.hideKeyboard())
    const places = await measured(results, at, () => isHere)
    // Open all sections, so that every result shows.
    vm.closed.clear()
    // The phone measures after the server has answered, so the order by distance is made again
    // here, within this page of results.
    return {
      next: groupingId ? undefined : next,
      results: vm.sort === SORT_OPTIONS.DISTANCE ? places.sort(gozioService.placeComparator) : places,
    }
  }

  // Feet measured by the phone win over miles. `feet` is text, so a measured 0 arrives as '0.00',
  // which is truthy and still shows. Without a known position, miles are worded as counted from
  // the home address.
  function distanceOf({ distance, feet }: MeasuredPlace) {
    if (feet) return translate('[[distance]] feet from current location.', { distance: feet })
    if (!hasMiles(distance)) return undefined
    return vm.isLocated
      ? translate('[[distance]] miles from current location.', { distance }) : translate('[[distance]] miles from home address.', { distance })
  }

  /** An empty search lists everything again. */
  function find() {
    const { length } = vm.search.trim()
    // Lengths 0 and 2 or more start a search; a single character changes nothing.
    if (!length || length >= SHORTEST_SEARCH) restart()
  }
  function restart() {
    // `asked` must be set first, since the restarted list reads it. Emptying the rows removes the
    // old results before the new ones arrive.
    vm.asked = vm.search.trim()
    vm.places.rows = []
    void vm.places.restart()
  }

  function toggleSite(name: string) {
    mixPanelService.trackEvent(`${event}Clicked Hospital in ${groupingId === GROUPING_IDS.Amenities ? 'Amenities' : textRaw} List`)
    // `delete` returns false if the section was open, and only then is it added as closed.
    if (!vm.closed.delete(name)) vm.closed.add(name)
  }

  // The category decides before the grouping. With neither, the result is `undefined` and `open`
  // sends no event.
  function whatWasOpened() {
    if (locationCategory) {
      return locationCategory === LOCATION_CATEGORY.HOSPITAL ? 'Clicked Hospital' : `Hospital in ${textRaw} List`
    }
    if (!groupingId) return undefined
    return groupingId === GROUPING_IDS.Amenities ? 'Clicked Amenity in Amenities List' : `Clicked ${textRaw} in ${textRaw} List`
  }
  function open({ name, place_id }: { place_id: string, name?: string }) {
    const opened = whatWasOpened()
    if (opened) mixPanelService.trackEvent(event + opened)
    // Spreading `false` adds no key, so `name` goes along only to the indoor map.
    void openPage(isMapList ? STATES.INDOOR_MAP : STATES.PLACE_DETAIL, { placeId: place_id, ...isMapList && { name } })
  }

  function openSpot({ external_url }: Place) {
    mixPanelService.trackEvent('Navigator - Save My Spot - Clicked Available Location in Available Locations List')
    openAddress(realAddress(external_url ?? ''))
  }

  Orvia.rootScope.pageTitle = vm.title
  return vm
}
export type PlacesCtrl = ReturnType<typeof PlacesCtrl>
