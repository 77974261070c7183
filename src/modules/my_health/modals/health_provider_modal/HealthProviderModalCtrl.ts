/*
 * Offers the member's own providers and a search by name near a place, and closes with the pick. A
 * change of place sets `elsewhere`, a lookup that the next run of `findProviders` resolves into
 * `place` before it searches. Typing starts the same search after a pause, while `matches` filters
 * the loaded results at once. `vm.selection` is what the filter shows, and it is replaced rather
 * than changed, so that late answers can tell by identity whether the member has moved on.
 */
import { computed, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { endlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { contains } from '@/core/texts/contains'
import { translate } from '@/core/texts/texts'
import { after } from '@/core/timers'
import type { LocationSelection } from '@/shared/filters/location/locationSelection'
import { devicePosition, positionOf } from '@/shared/filters/location/searchPosition'
import type { DoctorSearchParams } from '@/shared/records/providerRecords'

export interface ProviderOption { id: number, heading: string, profileImage?: string | null, highlightText?: string, isPhysician: true }
/**
 * The dialog closes with this text instead of a provider if the member wants to enter one by hand.
 */
export const ADD_MANUALLY = 'add_manually'

const { LOCATION_CONSTANTS, TYPEAHEAD_SEARCH_DEBOUNCE } = OV_CONSTANTS
const SEARCH_RESULTS = 50
/**
 * Skips missing parts, so a city without a state leaves no trailing space.
 */
const cityOf = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' ')

type Place = Pick<DoctorSearchParams, 'latitude' | 'longitude' | 'zipcode'>

/** Picks one of the member's own providers, or one found by name near a place, and closes with it. */
export function HealthProviderModalCtrl(services: Services, { modalInstance }: { modalInstance: ModalInstance<ProviderOption | string> }) {
  const { accountsService, commonUtils, doctorsService, locationFactory, profileService } = services
  const { LOCATION_CHOICES, RADIUS_CHOICES } = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  /** Pressing the filter button twice opens only one filter. */
  const newestStates = latest()
  // Stays empty until a lookup succeeds, and searches until then name no place.
  let place: Place = {}
  /** Looks up the place that was chosen last. If it can't be found, `place` stays. */
  let elsewhere: (() => Promise<Place | undefined>) | undefined

  const vm = reactive({
    search: '',
    /** Helpers without a right to the member's providers only search. */
    own: Orvia.rootScope.kinfoldSectionPermissions?.doctors.read ? endlessList(async (page) => {
      const { next, results } = await doctorsService.getAssociatedDoctors({ page })
      // Practices and entries without a `result_object` are dropped, so a page may show fewer
      // providers than it brought, or none, while `next` still leads on.
      return {
        next, results: results.flatMap(({ is_practice, nearest_address: near, result_object }): ProviderOption[] => is_practice || !result_object ? [] : [{
          id: result_object.id, heading: result_object.user?.full_name ?? '', profileImage: result_object.user?.profile_pic,
          highlightText: cityOf(near?.city, near?.state), isPhysician: true,
        }]),
      }
    }) : undefined,
    found: loading(findProviders),
    /** Compares word by word, since names may have a title or a middle name. */
    matches: computed((): ProviderOption[] => {
      const words = vm.search.split(' ')
      return (vm.found.data ?? []).filter(({ heading, highlightText }) => {
        // City and state belong to the line too, so 'lena austin' finds a Lena in Austin.
        const line = [heading, highlightText].join(' ')
        return words.every((word) => contains(line, word))
      })
    }),
    isTyping: false, mayAdd: mayChange('doctors'),
    selection: {
      distance: RADIUS_CHOICES.find(({ id }) => id === 25), locationSelect: LOCATION_CHOICES.current_location,
    } as LocationSelection,
    placeName: computed((): string => {
      const { locationSelect, zipcode } = vm.selection
      return locationSelect?.id === LOCATION_CONSTANTS.ZIPCODE_ID ? translate('ZIP [[zipcode]]', { zipcode }) : locationSelect?.display_text ?? ''
    }),
    onType, openLocationFilter,
    choose: (provider: ProviderOption) => modalInstance.close(provider),
    addManually: () => modalInstance.close(ADD_MANUALLY),
  })

  async function findProviders(): Promise<ProviderOption[] | undefined> {
    // Remembers which lookup this run waits for, as another place may be chosen meanwhile.
    const where = elsewhere
    const found = await where?.()
    // Only the newest lookup may settle the place. If it rejects, this is not reached, so
    // `elsewhere` stays and the next load tries it again.
    if (where === elsewhere) {
      // Replaces the whole place, so a new ZIP code is never sent along with the coordinates of an
      // earlier one.
      place = found ?? place
      elsewhere = undefined
    }
    // Read after the lookup, so text typed in the meantime counts.
    const content = vm.search.trim()
    // Without text there is no request, but the place has been settled for the next search.
    if (!content) return undefined
    const { results } = await doctorsService.doctorTypeAheadSearchNew({
      content, ...place, page_size: SEARCH_RESULTS, physician_data_only: true,
    })
    return results.map(({ city, full_name, id, profile_image, result_object, state }) =>
      ({ id: id ?? result_object?.id, heading: full_name, profileImage: profile_image, highlightText: cityOf(city, state), isPhysician: true }))
  }

  // Does nothing until `onType` has started a timer.
  let stopWaiting = () => {}
  // Ends a pending pause with the scope, so that no search starts after the dialog is gone.
  onScopeDispose(() => stopWaiting())
  function onType() {
    vm.isTyping = true
    // If the chosen place couldn't be found, go on with the previous `place`.
    if (vm.found.error) elsewhere = undefined
    // Each key press starts the pause anew, so only the last one leads to a search.
    stopWaiting()
    stopWaiting = after(TYPEAHEAD_SEARCH_DEBOUNCE, () => {
      vm.isTyping = false
      void vm.found.load()
    })
  }

  function searchAt(where: typeof elsewhere) {
    elsewhere = where
    void vm.found.load()
  }
  function searchAtHome() {
    // The new object also makes a pending device position count as outdated.
    vm.selection = { ...vm.selection, locationSelect: LOCATION_CHOICES.home_address }
    searchAt(() => profileService.getProfile().then(({ zipcode }) => ({ zipcode })))
  }
  /** Searches near the device, else near home, unless the member has chosen another place meanwhile. */
  function locate() {
    const { selection } = vm
    // The same object means that no other place was chosen since `locate` began.
    const unlessMoved = (search: () => void) => { if (vm.selection === selection) search() }
    devicePosition(services, false).then((position) => unlessMoved(() => searchAt(async () => position)), () => unlessMoved(() => {
      searchAtHome()
      // Must follow `searchAtHome`, which replaces the selection that is remembered here.
      instead = vm.selection
    }))
  }
  /** The selection that fell back to the home address, until the app may use the device's position. */
  let instead: LocationSelection | undefined
  locationFactory.whenAllowed(() => {
    // Goes back to the device's position only if the home address was a fallback and is still
    // selected, not if the member chose a place.
    if (vm.selection !== instead) return
    vm.selection = { ...instead, locationSelect: LOCATION_CHOICES.current_location }
    locate()
  })

  async function openLocationFilter() {
    // If the states can't be loaded, the filter still opens, with an empty list.
    const states = await newestStates(accountsService.getStateOptions().catch(() => []))
    const { city_state, current_location, home_address, zip_code } = LOCATION_CHOICES
    const chosen = await commonUtils.openLocationFilterModal(
      RADIUS_CHOICES, [zip_code, city_state, home_address, current_location], states, vm.selection, 'Filters', '', false, false, false,
    ).result.catch(() => undefined)
    // A filter that was dismissed leaves selection and place as they were.
    if (!chosen) return
    // Set before any search, so that a device position still on its way no longer applies.
    vm.selection = chosen
    switch (chosen.locationSelect?.id) {
      case LOCATION_CONSTANTS.HOME_ADDRESS_ID: return searchAtHome()
      case LOCATION_CONSTANTS.MY_LOCATION_ID: return locate()
      case LOCATION_CONSTANTS.ZIPCODE_ID: return searchAt(async () => ({ zipcode: chosen.zipcode }))
      case LOCATION_CONSTANTS.CITY_STATE_ID: return searchAt(() => positionOf(services, chosen))
    }
  }

  // Comes last, since it needs `vm` and starts the first search for a place.
  locate()
  return vm
}
export type HealthProviderModalCtrl = ReturnType<typeof HealthProviderModalCtrl>
