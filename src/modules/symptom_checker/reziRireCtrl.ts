/*
 * Runs the page for finding care, with one tab for needs and one for symptoms. Care options for
 * the chosen conditions, or the usual ones, become cards. A card, a suggested speciality or a
 * typed text leads to `handOver()`, which encodes the filters for the results page; one card opens
 * an outside address instead. Meanwhile `findPlace()` looks for the member's place and puts it
 * into the filters, unless the member has chosen another. What was entered is remembered for the
 * way back.
 */
import { computed, reactive, shallowReactive, shallowRef } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import type { ScreenInputs } from '@/core/screens'
import { isCalled } from '@/core/texts/isCalled'
import { translate } from '@/core/texts/texts'
import { whileHere } from '@/core/whileHere'
import { searchRequest, urgencyOf } from '@/modules/my_doctors/find_a_doctor/searchForm'
import type { SearchForm } from '@/modules/my_doctors/find_a_doctor/searchForm'
import { hasAddress, searchPlace } from '@/modules/my_doctors/find_a_doctor/searchPlace'
import { askPlatformSuggestions } from '@/modules/my_doctors/find_a_doctor/suggestions'
import type { SearchSuggestion } from '@/modules/my_doctors/find_a_doctor/suggestions'
import { providerFilters } from '@/modules/my_doctors/provider_filters/providerFilters'
import type { ProviderFilterInputs } from '@/modules/my_doctors/provider_filters/providerFilters'
import type { Choice } from '@/shared/records/choice'
import type { Position } from '@/shared/records/providerRecords'
import type { CareOption, HealthCondition } from './symptomCheckerService'

const {
  APIUrls: { externalEndPoints }, LOCATION_CONSTANTS: { CITY_STATE_ID, HOME_ADDRESS_ID, MY_LOCATION_ID, ZIPCODE_ID }, MODAL_SIZE,
  numericConstants: { SEARCH_MINIMUM_CHARACTERS }, templateUrls,
} = OV_CONSTANTS
/**
 * Keyed by English names, which `isCalled()` matches with the platform's names, such as "Atención
 * de urgencia" with "Urgent Care". `openCard()` compares with two of these keys, so they must
 * change together. A care option without an entry gets no card.
 */
const CARDS: Record<string, string> = {
  'Primary Care': 'icon-stethoscope', 'Speciality Care': 'icon-specialty-care', 'Urgent Care': 'icon-bandaid',
  'Emergency Care': 'icon-ambulance', 'Velmont eVisit': 'icon-virtual-care', 'Physical Therapy': 'icon-physical-therapy',
  'COVID-19': 'icon-virus',
}
/** What members find again when they come back from the results. */
interface Left {
  isSymptomChecker: boolean
  conditions: HealthCondition[]
  searchText: string
  form: SearchForm
  /**
   * True once the place is no longer the one that the page itself set. After a return,
   * `findPlace()` then leaves it alone.
   */
  hasOwnPlace: boolean
  places: readonly Choice[]
}
const byPriority = (a: { priority: number }, b: { priority: number }) => a.priority - b.priority

/** Finds the right kind of care by what the member needs, or by their symptoms. */
export function reziRireCtrl(services: Services, { params }: ScreenInputs) {
  const {
    accountsService, commonUtils, dynamicSettingsService, locationFactory, modalService, profileService,
    reziRireService, symptomCheckerService,
  } = services
  const { LOCATION_CHOICES, RADIUS_CHOICES } = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  const place = searchPlace(services, { isGuest: false })
  // The function has to run later, as `vm`, `conditions` and `inputs` are declared further down
  // and can't be read yet.
  const left = rememberPlace('search_care', (): Left => ({
    isSymptomChecker: vm.isSymptomChecker, conditions: conditions.value, searchText: vm.searchText, form: vm.filters.write(),
    hasOwnPlace: vm.filters.location !== found, places: inputs.locationChoices,
  }))

  // Care options

  const conditions = shallowRef<HealthCondition[]>(left?.conditions ?? [])
  /** Care options while no condition is chosen, loaded once. */
  let usual: Promise<CareOption[]> | undefined
  const options = loading(() => {
    if (conditions.value.length) return symptomCheckerService.getCareOptions({ health_condition_ids: conditions.value.map(({ id }) => id) })
    // Keeps the promise, not the list, so that loads in quick succession share one request.
    usual ??= symptomCheckerService.getCareOptions()
    // A failed request isn't kept, so the next load asks again. This load still fails, through the
    // promise returned below.
    usual.catch(() => { usual = undefined })
    return usual
  })

  // Filters

  const inputs = shallowReactive<ProviderFilterInputs>({
    insurances: [], states: reactive([]), choices: {}, filterList: {}, radiusChoices: RADIUS_CHOICES,
    locationChoices: left?.places ?? [LOCATION_CHOICES.zip_code, LOCATION_CHOICES.city_state], isBeforeSearch: true,
    usesService: false, isMyProviders: false,
  })
  const filtersFor = (form: SearchForm) => providerFilters(inputs, form)
  const first = { locationSelect: LOCATION_CHOICES.zip_code, distance: RADIUS_CHOICES.find(({ id }) => id === 25) }

  const vm = reactive({
    options,
    choices: loading(() => {
      const list = reziRireService.getProviderInsurance({}, true)
      // The filters get a promise, so that whoever opens the insurers early can wait for them.
      // After a failure they see an empty list, while `choices` still fails through `list`.
      inputs.insurances = list.catch(() => [])
      return Promise.all([list, loadStates()])
    }),
    isSymptomChecker: left?.isSymptomChecker ?? params.isSymptomChecker === true,
    tabs: [translate('Search for care'), translate('Search by symptom')].map((title) => ({ title })),
    cards: computed((): { name: string, icon: string, specialities: number[] }[] => [...options.data ?? []]
      .sort(byPriority).flatMap(({ name: called, specialities }) => {
        const name = Object.keys(CARDS).find((card) => isCalled(called, card))
        return name ? { name, specialities, icon: CARDS[name]! } : []
      })),
    searchText: left?.searchText ?? '',
    filters: filtersFor(left?.form ?? first),
    filterCount: computed((): number => {
      const { availability, insurances, patientAge } = vm.filters
      // Insurers count once, however many there are: two insurers and an availability, without an
      // age, make 1 + 2 = 3. With none of the three set the count is 1.
      return 1 + [insurances.length, patientAge, availability].filter(Boolean).length
    }),
    conditions,
    suggest, select, search, handOver, openCard, showTab, chooseConditions, removeCondition, clearConditions, openFilters, clearFilters,
  })

  /** Fills the same array, as an open dialog may show it already. */
  async function loadStates() {
    inputs.states.splice(0, Infinity, ...await accountsService.getStateOptions())
  }
  // The place that the page itself set, compared by identity. After a return with the member's own
  // place it is undefined, so it equals no location and `findPlace()` replaces nothing.
  let found = left?.hasOwnPlace ? undefined : vm.filters.location
  /** The device's position, kept while members look at other places. */
  let device: Position | undefined
  // The list of places is updated in any case. Only then is it decided whether the found place
  // replaces the one in the filters.
  async function findPlace() {
    const profile = await profileService.getProfile().catch(() => ({}))
    // A form of its own, so that the page's filters don't change while the search is still
    // running.
    const form: SearchForm = { ...first, locationSelect: LOCATION_CHOICES.current_location }
    const isKnown = await place.locate(form).catch(() => false)
    if (form.locationSelect?.id === MY_LOCATION_ID) device = { latitude: form.latitude, longitude: form.longitude }
    // The home address comes first, if there is one, and the device's position last.
    inputs.locationChoices = place.choices.filter(({ id }) => id !== HOME_ADDRESS_ID || hasAddress(profile))
      .sort((a, b) => Number(a.id === MY_LOCATION_ID) - Number(b.id === MY_LOCATION_ID))
    // A place that the member has chosen stays.
    if (!isKnown || vm.filters.location !== found) return
    // The other filters stay as they are: one of them may be open.
    vm.filters.location = { ...vm.filters.location, ...form }
    // Read back through `vm`, as `reactive()` may give out a proxy that doesn't equal the object
    // just assigned.
    found = vm.filters.location
  }
  locationFactory.whenAllowed(() => void findPlace())
  function openFilters() {
    // The dialog edits a copy, so dismissing it leaves the page's filters as they were.
    const filters = filtersFor(vm.filters.write())
    const before = filters.location
    modalService.open<SearchForm>({
      templateUrl: templateUrls.symptomCheckerFilterModal, resolve: { filters },
    }).result.then((form) => {
      // Read only now, to include a place found while the dialog was open, and before the next
      // line replaces the filters that hold it.
      const { location } = vm.filters
      vm.filters = filtersFor(form)
      // If the place wasn't changed in the dialog, the current one stays: it may have been found meanwhile.
      if (filters.location === before) vm.filters.location = location
    }, () => {})
  }
  function clearFilters() {
    vm.filters = filtersFor({ ...vm.filters.location, locationSelect: inputs.locationChoices[0] })
    // The cleared place counts as the page's own again, so a later `findPlace()` may replace it.
    found = vm.filters.location
  }

  // Search

  async function suggest(text: string) {
    const form = vm.filters.write()
    const { distance, insurances, locationSelect, patientAge, zipcode } = form
    const id = locationSelect?.id
    // The current location uses the kept device position, and a city and state are looked up. A
    // zip code needs no point, as it is sent itself. Without a point, spreading undefined adds
    // nothing to the request.
    const point = id === MY_LOCATION_ID ? device : id === CITY_STATE_ID ? await place.pointOf(form).catch(() => undefined) : undefined
    // Leaves out the filter by availability: a provider searched by name may be free at any time.
    return askPlatformSuggestions(text, searchRequest({ distance, insurances, locationSelect, patientAge, zipcode, ...point }, {}))
  }
  function select({ id, is_practice, isSpeciality, label }: SearchSuggestion) {
    if (isSpeciality) {
      // Cleared first, because `handOver()` sends this text along: "emer", typed before choosing
      // "Emergency Care", would otherwise go with the speciality.
      vm.searchText = ''
      handOver({ specialities: [Number(id)], ...urgencyOf(label) })
    } else if (is_practice) void openPage('facility_profile', { facilityId: id })
    else void openPage('doctor_profile', { doctorId: id })
  }

  function handOver(wanted = urgencyOf(vm.searchText)) {
    const form = vm.filters.write()
    // Without a zip code, the choice "Zip code" names no place, so it is left out.
    if (form.locationSelect?.id === ZIPCODE_ID && !form.zipcode) delete form.locationSelect
    // An age of 0 is kept and only null becomes undefined, while an empty text is left out.
    // `wanted` comes last, so it wins over equal keys of the form.
    void openPage('find_a_doctor', {
      providerData: commonUtils.encodeParams({
        ...form, search: vm.searchText || undefined, patientAge: form.patientAge ?? undefined, ...wanted,
      }),
    })
  }
  function search(text: string) {
    // An empty text passes, to search by the filters alone, but one below the minimum length is
    // ignored. The argument decides only the urgency: the text sent is `vm.searchText`.
    if (!text || text.length >= SEARCH_MINIMUM_CHARACTERS) handOver(urgencyOf(text))
  }
  function openCard({ name, specialities }: { name: string, specialities: number[] }) {
    if (name === 'Velmont eVisit') openAddress(externalEndPoints.velmontAmwell, '_system')
    else handOver(name === 'COVID-19' ? { covid_testing_location: true } : { specialities, ...urgencyOf(name) })
  }

  // Conditions

  function showTab(id: number) {
    // Each tab drops the other's input: the symptom tab the text, the care tab the conditions.
    // Leaving the symptom tab reuses the usual options, whereas removing the last condition or
    // clearing them asks the platform again.
    vm.isSymptomChecker = id === 1
    if (vm.isSymptomChecker) vm.searchText = ''
    else changeConditions([])
  }
  function changeConditions(chosen: HealthCondition[]) {
    if (!chosen.length && !conditions.value.length) return
    // Has to come before `load()`, which reads the conditions to decide what to ask for.
    conditions.value = chosen
    // Hides options that may not fit the new conditions.
    options.data = undefined
    void options.load()
  }
  function chooseConditions() {
    modalService.open<HealthCondition[]>({
      templateUrl: templateUrls.healthConditionModal, size: MODAL_SIZE.SIZE_400,
      resolve: {
        load: async () => [...await symptomCheckerService.getHealthConditions()].sort(byPriority), chosen: conditions.value,
      },
    }).result.then(changeConditions, () => {})
  }
  /** Without any conditions left, the usual care options are loaded again. */
  function removeCondition(id: number) {
    const left = conditions.value.filter((one) => one.id !== id)
    if (!left.length) usual = undefined
    changeConditions(left)
  }
  function clearConditions() {
    usual = undefined
    changeConditions([])
  }

  // Needed after a return too: the device's position isn't among the things remembered, and
  // `suggest()` relies on it.
  void findPlace()
  // Clients without the symptom checker have another page for finding care.
  whileHere()(dynamicSettingsService.memberDynamicSettings())
    .then(({ symptom_checker_enabled }) => { if (!symptom_checker_enabled) void leadOn('rezirire_landing') }, () => {})
  return vm
}
export type reziRireCtrl = ReturnType<typeof reziRireCtrl>
