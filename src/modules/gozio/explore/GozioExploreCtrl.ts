import { computed, onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { endlessList } from '@/core/loading/endlessList'
import type { ListPage } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { platformResult } from '@/modules/my_doctors/find_a_doctor/careResult'
import { readEach } from '@/modules/my_doctors/find_a_doctor/engines'
import type { CareResult } from '@/modules/my_doctors/find_a_doctor/careResult'
import { buildingMaps, isSameSite } from '../buildingMaps'
import { chooseSort } from '../modals/chooseSort'
import type { MeasuredPlace, PlaceGroup } from '../placeRecords'
import { measured, whereabouts } from '../whereabouts'

const {
  APP_ROUTES: { GOZIO: STATES }, MODAL_SIZE, NAVIGATOR_MIXPANEL_TEXT, NAVIGATOR_SUB_MIXPANEL, SORT_OPTIONS, templateUrls,
} = OV_CONSTANTS
const EVENT = `${NAVIGATOR_MIXPANEL_TEXT} - ${NAVIGATOR_SUB_MIXPANEL.EXPLORE} - `
const SHORTEST_SEARCH = 3

/** Finds places and providers on the client's campuses, or lists the member's favorites. */
export function GozioExploreCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, deviceService, doctorsService, gozioService, mixPanelService } = services
  const { rootScope } = Orvia
  const screen = router.globals.current.name!
  const isFavorites = screen === STATES.FAVORITES
  let isHere = true
  onScopeDispose(() => { isHere = false })
  const member = whereabouts()

  const vm = reactive({
    isFavorites,
    title: commonUtils.getTranslatedTitle(screen),
    search: String(params.search ?? ''),
    /** The text that the lists were searched for. */
    asked: String(params.search ?? ''),
    sort: undefined as string | undefined,
    isSearching: computed((): boolean => isFavorites || vm.asked.length >= SHORTEST_SEARCH),
    groups: isFavorites ? undefined : loading(loadGroups),
    places: endlessList(findPlaces),
    /** Places by distance, across all loaded pages. */
    nearest: computed((): MeasuredPlace[] => [...vm.places.rows].sort(gozioService.placeComparator)),
    providers: endlessList(findProviders),
    hasNothing: computed((): boolean => [vm.places, vm.providers].every(({ isComplete, rows }) => isComplete && !rows.length)),
    open: { places: { value: true }, providers: { value: true } },
    find, chooseOrder, openPlace, openProvider, openGroup,
    openFavorites() {
      mixPanelService.trackEvent(`${EVENT}Clicked My Favorites`)
      void leaveFor(STATES.FAVORITES)
    },
    openProviders() {
      mixPanelService.trackEvent(`${EVENT}Clicked Doctors`)
      void openPage('find_a_doctor', { doctorsOnly: true, clientProvidersOnly: true })
    },
    goBack: () => { void leadBack(STATES.EXPLORE) },
  })

  async function loadGroups() {
    const byCategory: Record<string, PlaceGroup[]> = {}
    for (const group of await gozioService.getPlaceGroupList()) (byCategory[group.category ?? ''] ??= []).push(group)
    return byCategory
  }

  const query = (page: number) => ({ search: vm.asked || undefined, sort: vm.sort, page })

  async function findPlaces(page: number): Promise<ListPage<MeasuredPlace>> {
    const at = await member
    if (!vm.isSearching) return { results: [] }
    const { next, results } = await gozioService.getPlaceList({ ...query(page), ...at, ...isFavorites && { is_favorite: true } })
      .finally(() => deviceService.hideKeyboard())
    return { next, results: await measured(results, at, () => isHere) }
  }

  async function findProviders(page: number): Promise<ListPage<CareResult>> {
    const { latitude, longitude } = await member
    if (!vm.isSearching) return { results: [] }
    const { count, results } = await doctorsService.doctorSearch({
      ...query(page), latitude, longitude, client_providers_only: true, physician_data_only: true,
      ...isFavorites && { patients_favorite: true, show_associated_providers: true },
    }).finally(() => deviceService.hideKeyboard())
    const before = page === 1 ? 0 : vm.providers.rows.length
    return {
      next: results.length > 0 && before + results.length < count,
      results: readEach(results, (result) => platformResult({ ...result, favorite: isFavorites || result.favorite }, { locationText: '' })),
    }
  }

  function find(text = vm.search) {
    vm.search = vm.asked = text.trim()
    for (const list of [vm.places, vm.providers]) {
      // The old rows don't match the new search.
      list.rows = []
      void list.restart()
    }
    void noteInAddress({ search: vm.asked || undefined })
  }

  async function chooseOrder() {
    vm.sort = await chooseSort(vm.sort, [SORT_OPTIONS.DISTANCE, SORT_OPTIONS.RELEVANCE])
    find()
  }

  function openPlace({ place_id }: MeasuredPlace) {
    mixPanelService.trackEvent(NAVIGATOR_MIXPANEL_TEXT, { type: 'Go to Place Profile', place_id })
    void openPage(STATES.PLACE_DETAIL, { placeId: place_id })
  }
  function openProvider({ platform }: CareResult) {
    const { id } = platform!.result_object
    mixPanelService.trackEvent(NAVIGATOR_MIXPANEL_TEXT, { type: 'Go to Provider Profile', provider_id: id })
    void openPage('doctor_profile', { doctorId: id })
  }
  function openGroup({ display_text, grouping_id, icon, location_category, text_raw }: PlaceGroup) {
    mixPanelService.trackEvent(`${EVENT}Clicked ${text_raw}`)
    void openPage('places', {
      displayText: display_text, groupingId: grouping_id, icon, locationCategory: location_category, textRaw: text_raw,
    })
  }

  if (isFavorites) whenSent(() => vm.places.restart())

  /** Asks members who have left the campus whether to clear their parking spot, once per app start. */
  async function offerClearParking() {
    if (rootScope.clearModalShown) return
    const maps = await buildingMaps()
    if (!maps) return
    const parkingData = await services.placeService.getParking()
    // An empty record, left by a cleared photo, is no parking spot.
    // `clearModalShown` stays unset, so members are asked about their next spot.
    if (!parkingData.place_id && !parkingData.image) return
    const here = await maps.getLocation()
    if (!isHere || rootScope.clearModalShown || (here.isOnSite && isSameSite(here.placeId, parkingData.site_id))) return
    rootScope.clearModalShown = true
    services.modalService.open({
      templateUrl: templateUrls.gozioClearParkingModal, controller: 'ClearParkingModalCtrl', size: MODAL_SIZE.SIZE_400,
      resolve: { parkingData },
    })
  }

  watch(() => params.search, (text = '') => { if (text !== vm.asked) find(String(text)) })
  rootScope.pageTitle = vm.title
  offerClearParking().catch(() => { /* No spot is saved, or the member's position is unknown: don't ask. */ })
  return vm
}
export type GozioExploreCtrl = ReturnType<typeof GozioExploreCtrl>

declare module '@/core/orvia' {
  interface RootScope { clearModalShown?: boolean }
}
