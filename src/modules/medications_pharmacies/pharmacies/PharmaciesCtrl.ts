/*
 * Runs a screen that shows either the member's own pharmacies or a search for others. `enter`
 * waits for the location check and then picks by the address: `run` starts a search, `showMine`
 * loads the member's list. A search looks up its place once, and each page of results awaits that
 * place before it asks `pharmaciesService`. Both `run` and `showMine` note the mode in the
 * address, from which `enter` restores it after a reload. `isPlaceChosen` links the search
 * functions with the permission handler, which may move a search to the device's position.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { endlessList } from '@/core/loading/endlessList'
import type { EndlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whenBackInFront } from '@/core/whenBackInFront'
import { postalAddress } from '@/shared/commonUtils/text/postalAddress'
import { isUnknownCity, typedPlace } from '@/shared/filters/location/searchPosition'
import type { Position } from '@/shared/maps/staticMapAddress'
import type { ResetItem } from '@/shared/swipe_action/resetItem'
import type { PharmacyLocationFilter } from '../modals/FilterPharmaciesModalCtrl'
import type { Pharmacy, PharmacySearchPage } from '../pharmaciesService'
import { located, searchedFrom } from './searchPlace'

const {
  DEFAULT_MIN_SEARCH_LENGTH, NAVIGATION_PERMISSION_DENIED, NAVIGATION_PERMISSION_GRANTED, PHARMACY_SEARCH_MIXPANEL_TEXT, regexPatterns,
  templateUrls,
} = OV_CONSTANTS
/**
 * Isn't sent with the query, so it has to match the number of rows that the service puts on a
 * page. `run` counts rows with it.
 */
const PAGE_SIZE = 20
const HERE = 'pharmacies_list'
const ZIP = new RegExp(regexPatterns.zipCode)

/** The member's pharmacies, and the search for others. Its address holds the search. */
export function PharmaciesCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, locationFactory, mixPanelService, modalService, pharmaciesService } = services
  const { LOCATION_CHOICES, LOCATION_TEXTS, RADIUS_CHOICES } = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  const { city_state, current_location, home_address, zip_code } = LOCATION_CHOICES
  // Widened so that `run` can look up any location's id. An id without a text gives undefined,
  // which `run` turns into an empty string.
  const texts: Record<number, string> = LOCATION_TEXTS
  const newestPlace = latest()
  const newestPin = latest()
  const newestPage = latest()
  const track = (event: string) => mixPanelService.trackEvent(`Medicines - ${event}`)
  /** Guests have no home address. */
  const home = appStorage.get('is_guest_session') ? undefined : home_address
  const isLocation = (permission: string) => Orvia.rootScope.locationPermission === permission
  // The filter before the member picks one. A guest who hasn't allowed the position gets no
  // location at all, and a radius missing from the choices leaves the distance undefined.
  const usual = (): PharmacyLocationFilter => ({
    locationSelect: isLocation(NAVIGATION_PERMISSION_GRANTED) ? current_location : home,
    distance: RADIUS_CHOICES.find(({ id }) => id === (isVelmont() ? 25 : 50)),
  })
  // Asks for the device's position even if it isn't allowed yet. If the lookup fails, `placeOf`
  // falls back to the home address.
  const nearby = (): PharmacyLocationFilter => ({ ...usual(), locationSelect: current_location })
  /** A place that the member chose stays when the device's position is allowed later. */
  let isPlaceChosen = false
  // The name for the failure text of `removing`. That text is built by a function made once with
  // `vm`, so `remove` has to set the name before it sends.
  let removed = ''

  const vm = reactive({
    isSearch: false,
    showMap: params.showMap === 'true',
    search: String(params.search ?? ''),
    filter: usual(),
    filterCount: computed((): number => vm.isSearch ? 1 : 0),
    found: undefined as EndlessList<Pharmacy> | undefined,
    count: 0,
    /** Where distances are measured from, in words and on the map. */
    locationText: '',
    here: undefined as Position | undefined,
    /** The member's own pharmacies, loaded when they first show. */
    mine: undefined as Loading<Pharmacy[]> | undefined,
    reset: {} as ResetItem,
    removing: sending(() => translate('An error occurred while changing the favorite status of [[name]]', { name: removed })),
    hasWayBack: !!readWayBack().back,
    mayChange: mayChange('pharmacies'),
    suggest, searchFor, searchNearby, searchTypeClear, toggleFilters, toggleMap, choose, remove, addPharmacy, goBack,
  })

  /** Stores what is shown in the page's address, without the parameters that a reload shouldn't repeat. */
  const note = (shown: RouteParams) => {
    // `shown` is spread last, so a search text that `run` passes wins over the undefined that
    // would clear it.
    void noteInAddress({ search: undefined, page: undefined, pharmacyData: undefined, isAddNewPharmacyModal: undefined, ...shown })
  }

  /** The filter with the position of its place or, if that can't be found, a filter for the member's home. */
  const placeOf = (filter: PharmacyLocationFilter) =>
    located(services, filter).catch((): PharmacyLocationFilter => ({ distance: filter.distance, locationSelect: home }))

  // Starts a new search and replaces the list in `vm.found`. `firstPage` is above 1 only when
  // `enter` reads a page from the address.
  function run(filter = vm.filter, firstPage = 1) {
    // Clears the pin and the count at once, so that those of the previous search don't stand
    // beside the new results.
    Object.assign(vm, { isSearch: true, filter, here: undefined, count: 0 })
    Orvia.rootScope.pageTitle = translate('Search Result')
    scrollTo({ top: 0 })
    vm.removing.failure = undefined
    // Kept for this search, so that its later pages ask for the same text even if `vm.search`
    // changes meanwhile.
    const search = vm.search || undefined
    // One promise for the whole search: each page awaits it, so scrolling on doesn't look up the
    // place again.
    const place = newestPlace(placeOf(filter)).then((placed) => {
      vm.filter = placed
      // A filter without a location is described as a city and state.
      vm.locationText = texts[placed.locationSelect?.id ?? city_state.id] ?? ''
      // Not awaited, so that the results don't wait for the map. If the pin's place can't be
      // found, `here` stays undefined.
      newestPin(searchedFrom(services, placed)).then((here) => { vm.here = here }, () => {})
      return placed
    })
    const find = async (page: number): Promise<PharmacySearchPage> => {
      const placed = await place
      // Answers with an empty page and sends no request, as `located` leaves an unknown city
      // without a position.
      if (isUnknownCity(placed)) return { results: [], count: 0 }
      const { distance, latitude, longitude, zipcode } = placed
      const query = { page, latitude, longitude, distance: distance?.id, zipcode: zipcode || undefined }
      const found = await pharmaciesService.getPharmacySearchResult({
        ...query, search, ...params.filterMemberState ? { filter_member_state: true } : {},
      })
      // Tracks the page that the list begins with, so that loading more rows doesn't count as
      // another search.
      if (page === firstPage) mixPanelService.trackEvent(PHARMACY_SEARCH_MIXPANEL_TEXT, { ...query, name: search })
      return found
    }
    vm.found = endlessList(async (page) => {
      const { count, results } = await newestPage(find(page))
      vm.count = count
      // Counts the rows before this page, including pages skipped by starting late. If the list
      // starts at page 3 and holds 20 rows, page 4 has 2 * 20 + 20 = 60 rows before it. `vm.found`
      // is already this list, as the await above lets the assignment finish first.
      const before = page > 1 ? (vm.found!.firstPage - 1) * PAGE_SIZE + vm.found!.rows.length : 0
      const shown = before + results.length
      // More rows follow only after a page with results, at least 20 rows and a higher count. With
      // 80 shown of 95 the list goes on; with 12 shown it ends, whatever the count says.
      return { results, next: results.length > 0 && shown >= PAGE_SIZE && shown < count }
    }, { firstPage })
    // Stores the filter as it was passed in, before this search looked up its place, so a reload
    // looks the place up again.
    note({ isSearch: 'true', search, pharmacyData: commonUtils.encodeParams(filter) })
  }

  // Suggests pharmacies near the position in the current filter, which is undefined until a place
  // has been looked up. Missing parts are left out of the text, so no stray comma remains.
  async function suggest(search: string) {
    const { latitude, longitude } = vm.filter
    const query = { search, latitude, longitude }
    const found = await pharmaciesService.pharmacyTypeAheadSearch(query)
    mixPanelService.trackEvent('Free text Pharmacy Search', query)
    return found.map((pharmacy) => ({ text: [pharmacy.name, postalAddress(pharmacy)].filter(Boolean).join(', '), pharmacy }))
  }
  function searchFor(text: string) {
    if (!text) return searchTypeClear()
    if (text.length < DEFAULT_MIN_SEARCH_LENGTH) return
    // A ZIP code is searched as a place: it goes into the filter and the search text is emptied.
    // Other text is searched within the current filter.
    const isZip = ZIP.test(text.trim())
    track('Pharmacies - Searched for Pharmacy')
    if (!isZip) track(`Pharmacies - Searched for Pharmacy using ${text}`)
    vm.search = isZip ? '' : text
    // Searching by name keeps an earlier choice of place, so this can turn the flag on but not
    // off.
    isPlaceChosen ||= isZip
    run(isZip ? { ...vm.filter, locationSelect: zip_code, zipcode: text.trim() } : vm.filter)
  }
  function searchNearby() {
    track('Pharmacy - Clicked Show Map View Button')
    // Keeps the search text but replaces the whole filter, including a distance that the member
    // picked.
    run(nearby())
  }
  function searchTypeClear() {
    vm.search = ''
    // While the member's own list shows, clearing the text starts no search.
    if (vm.isSearch) run()
  }

  function toggleFilters() {
    // The dialog gets a copy of the filter, so dismissing it changes nothing here. The device's
    // position is offered unless it was denied, and the home address unless the member is a guest.
    modalService.open({
      templateUrl: templateUrls.filterPharmaciesModal, controller: 'FilterPharmaciesModalCtrl', resolve: {
        formData: { ...vm.filter }, radiusChoices: RADIUS_CHOICES,
        locationChoices: [...isLocation(NAVIGATION_PERMISSION_DENIED) ? [] : [current_location], ...home ? [home] : [], zip_code, city_state],
      },
    }).result.then((filter) => {
      isPlaceChosen = true
      run(filter)
    }, () => {})
  }
  /** Shows the map or the list. Without `showMap`, as from "Toggle Map", switches between them. */
  function toggleMap(showMap?: boolean) {
    track(`Pharmacy - Clicked Show ${showMap === false ? 'List' : 'Map'} View Button`)
    vm.showMap = showMap ?? !vm.showMap
    void noteInAddress({ showMap: vm.showMap ? 'true' : undefined })
  }

  /** Hands the pharmacy to the page that wants one chosen (`from`). Without such a page, opens the pharmacy's details. */
  function choose(pharmacy: Pharmacy) {
    // `from` comes from the address, so it counts only if it names a registered state.
    if (params.from && router.stateRegistry.get(String(params.from))) {
      return void leadBack(HERE, {}, { with: { data: commonUtils.encodeParams({ pharmacy }) } })
    }
    void openPage('pharmacy_detail', { pharmacyId: pharmacy.id })
  }

  /** Removes one of the member's pharmacies, unless another one is still being removed. If it stays, its swiped row closes. */
  async function remove({ id, name }: Pharmacy) {
    // Read before the request, as another row may have been swiped by the time it ends.
    const { currentItem: row } = vm.reset
    if (!vm.removing.isSending) {
      removed = name
      await vm.removing.send(() => pharmaciesService.currentToggle(id, true), () => vm.mine?.load(), {
        about: id,
        // Reads the list past the cache. Gives true if the pharmacy is gone from it, and undefined
        // instead of false if it is still there.
        found: async () => (await pharmaciesService.getPharmacies({}, false)).every((own) => own.id !== id) || undefined,
        success: translate('[[name]] has been removed', { name }),
      })
    }
    vm.reset.reset?.(row)
  }
  function addPharmacy() {
    track('Pharmacies - Clicked Add Pharmacy')
    modalService.open({ templateUrl: templateUrls.pharmacy_add, controller: 'PharmacyAddCtrl' }).result.then(showMine, () => {})
  }

  function showMine() {
    Object.assign(vm, { isSearch: false, found: undefined, search: '', filter: usual() })
    // The filter is the usual one again, so a position allowed later may be used for the next
    // search.
    isPlaceChosen = false
    Orvia.rootScope.pageTitle = translate('Pharmacies')
    vm.mine = loading(() => pharmaciesService.getPharmacies())
    // With `from`, the page starts with the search. Store in the address that the member's own list shows, so that a reload keeps it.
    note({ isSearch: params.from ? 'false' : undefined })
  }
  whenSent(() => vm.mine?.load())
  // Refreshes the member's list quietly when the page is in front again. It skips the cache, and a
  // failure keeps the rows that show.
  whenBackInFront(async () => {
    const before = vm.mine?.data
    const now = before && await pharmaciesService.getPharmacies({}, false).catch(() => undefined)
    // Drops the answer if the list was replaced during the request or a removal is running, as it
    // could bring back outdated rows.
    if (now && vm.mine?.data === before && !vm.removing.isSending) vm.mine.data = now
  })
  // From a search, leads to the member's own list first, provided that they may read it. Otherwise
  // leaves the screen.
  function goBack() {
    if (vm.isSearch && Orvia.rootScope.kinfoldSectionPermissions?.pharmacies?.read) showMine()
    else void leadBack('dashboard')
  }

  async function enter() {
    // Awaited first, because `usual` and `nearby` depend on the permission.
    await locationFactory.checkForLocationPermission()
    const stored = commonUtils.decodeParams(params.pharmacyData) as PharmacyLocationFilter
    isPlaceChosen = !!typedPlace(stored)
    // Start with the search if another page wants a pharmacy chosen: it offers the member's own itself.
    const isBorrowed = !!params.from && params.isSearch !== 'false'
    // Accepts whole pages from 1: "3" gives 3 and "2.7" gives 2, while "-1", "0", text or a
    // missing page give undefined, so `run` starts at page 1.
    const page = Math.max(0, Math.floor(Number(params.page))) || undefined
    const hasSearch = params.isSearch === 'true' || !!params.search || !!page || !!stored.locationSelect
    if (isBorrowed || hasSearch) run(stored.locationSelect ? stored : nearby(), page)
    else showMine()
  }
  // The member's own list only gets a new default filter. A running search starts again at the
  // device's position, with its distance kept, unless the member chose the place.
  locationFactory.whenAllowed(() => {
    if (!vm.isSearch) vm.filter = usual()
    else if (!isPlaceChosen) run({ ...vm.filter, locationSelect: current_location })
  })
  void enter()
  if (params.isAddNewPharmacyModal === 'true' && vm.mayChange) addPharmacy()
  rememberPlace(HERE)
  return vm
}
export type PharmaciesCtrl = ReturnType<typeof PharmaciesCtrl>
