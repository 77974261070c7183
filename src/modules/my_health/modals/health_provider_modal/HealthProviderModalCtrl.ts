import { computed, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { endlessList } from '@/core/loading/endlessList'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { after } from '@/core/timers'
import type { DoctorSearchParams } from '@/modules/my_doctors/providerRecords'
import { roundOffNumber } from '@/shared/commonUtils/text/roundOffNumber'
import type { LocationSelection } from '@/shared/filters/location/locationSelection'
import type { Position } from '@/shared/maps/staticMapAddress'
import type { ModalInstance } from '@/shared/modal/modalService'

export interface ProviderOption { id: number, heading: string, profileImage?: string | null, highlightText?: string, isPhysician: true }
export const ADD_MANUALLY = 'add_manually'

const { LAT_LONG_DECIMAL_PLACES, LOCATION_CONSTANTS, TYPEAHEAD_SEARCH_DEBOUNCE } = OV_CONSTANTS
const SEARCH_RESULTS = 50
const rounded = (degrees: number) => roundOffNumber(degrees, LAT_LONG_DECIMAL_PLACES)
const positionOf = ({ latitude, longitude }: Position) => ({ latitude: rounded(latitude), longitude: rounded(longitude) })
const placeOf = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' ')

/** Picks one of the member's own providers, or one found by name near a place. Closed with it. */
export function HealthProviderModalCtrl(services: Services, { modalInstance }: { modalInstance: ModalInstance<ProviderOption | string> }) {
  const { accountsService, commonUtils, doctorsService, googleMapsService, locationFactory, profileService } = services
  const { LOCATION_CHOICES, RADIUS_CHOICES } = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  const newest = latest()
  let place: Pick<DoctorSearchParams, 'latitude' | 'longitude' | 'zipcode'> = {}

  const vm = reactive({
    search: '',
    own: endlessList(async (page) => {
      const { next, results } = await doctorsService.getAssociatedDoctors({ page })
      return {
        next, results: results.flatMap(({ is_practice, nearest_address: near, result_object }): ProviderOption[] => is_practice ? [] : [{
          id: result_object.id, heading: result_object.user?.full_name ?? '', profileImage: result_object.user?.profile_pic,
          highlightText: placeOf(near?.city, near?.state), isPhysician: true,
        }]),
      }
    }),
    found: undefined as ProviderOption[] | undefined,
    matches: computed((): ProviderOption[] => {
      const typed = vm.search.trim().toLowerCase()
      return (vm.found ?? []).filter(({ heading, highlightText }) => [heading, highlightText].some((text) => text?.toLowerCase().includes(typed)))
    }),
    isSearching: false,
    hasFailed: false,
    selection: { distance: RADIUS_CHOICES[2], locationSelect: LOCATION_CHOICES.current_location } as LocationSelection,
    placeName: computed((): string => {
      const { locationSelect, zipcode } = vm.selection
      return locationSelect?.id === LOCATION_CONSTANTS.ZIPCODE_ID ? `ZIP ${zipcode ?? ''}` : locationSelect?.display_text ?? ''
    }),
    onType, searchProviders, openLocationFilter,
    choose: (provider: ProviderOption) => modalInstance.close(provider),
    addManually: () => modalInstance.close(ADD_MANUALLY),
  })

  let stopWaiting = () => {}
  onScopeDispose(() => stopWaiting())
  function onType() {
    vm.isSearching = true
    stopWaiting()
    stopWaiting = after(TYPEAHEAD_SEARCH_DEBOUNCE, () => void searchProviders())
  }
  async function searchProviders() {
    const content = vm.search.trim()
    vm.hasFailed = false
    vm.isSearching = !!content
    if (!content) return
    try {
      const { results } = await newest(doctorsService.doctorTypeAheadSearchNew({
        content, ...place, page_size: SEARCH_RESULTS, physician_data_only: true,
      }))
      vm.found = results.map(({ city, full_name, id, profile_image, state }) =>
        ({ id, heading: full_name, profileImage: profile_image, highlightText: placeOf(city, state), isPhysician: true }))
    } catch (error) {
      vm.found = undefined
      vm.hasFailed = !commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)
    }
    vm.isSearching = false
  }

  async function searchAt(where: Promise<typeof place | undefined>) {
    try {
      place = await where ?? place
    } catch {
      vm.hasFailed = true
      return
    }
    void searchProviders()
  }

  function searchAtHome() {
    vm.selection = { ...vm.selection, locationSelect: LOCATION_CHOICES.home_address }
    return searchAt(profileService.getProfile().then(({ zipcode }) => ({ zipcode })))
  }
  /** Without a position, home serves as well. */
  function locate() {
    const atHome = () => void searchAtHome()
    locationFactory.getLocation(({ coords }) => void searchAt(Promise.resolve(positionOf(coords))), atHome, atHome)
  }

  async function openLocationFilter() {
    const states = await accountsService.getStateOptions().catch(() => [])
    const { city_state, current_location, home_address, zip_code } = LOCATION_CHOICES
    const chosen = await commonUtils.openLocationFilterModal(
      RADIUS_CHOICES, [zip_code, city_state, home_address, current_location], states, vm.selection, 'Filters', '', false, false, false,
    ).result.catch(() => undefined)
    if (!chosen) return
    vm.selection = chosen
    switch (chosen.locationSelect?.id) {
      case LOCATION_CONSTANTS.HOME_ADDRESS_ID: return searchAtHome()
      case LOCATION_CONSTANTS.MY_LOCATION_ID: return locate()
      case LOCATION_CONSTANTS.ZIPCODE_ID: return searchAt(Promise.resolve({ zipcode: chosen.zipcode }))
      case LOCATION_CONSTANTS.CITY_STATE_ID: return searchAt(googleMapsService.geocode(`${chosen.city}, ${chosen.state?.value}`)
        .then((found) => found && positionOf(found)))
    }
  }

  locate()
  return vm
}
export type HealthProviderModalCtrl = ReturnType<typeof HealthProviderModalCtrl>
