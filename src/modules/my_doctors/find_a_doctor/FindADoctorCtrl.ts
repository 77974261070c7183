import { computed, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { endlessList } from '@/core/loading/endlessList'
import { beginningOf, noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import type { MemberSettings } from '@/core/settings/records'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { readWayBack } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import type { CardAddress } from '@/shared/doctor_card/providerCardDetails'
import { isUnknownCity, typedPlace } from '@/shared/filters/location/searchPosition'
import type { StateOption } from '@/shared/records/choice'
import type { Position, ProviderFilterChoices } from '@/shared/records/providerRecords'
import { pickProvider } from '../pickProvider'
import type { ProviderFilterInputs } from '../provider_filters/providerFilters'
import { mapPlaces } from './careResult'
import type { CareResult } from './careResult'
import { askForOwn, askPlatform, askPlatformInstead, askService, everySpeciality, isForPlatform, serviceClient } from './engines'
import type { FoundPage, Search } from './engines'
import { recordsOfResults } from './recordsOfResults'
import { resultActions } from './resultActions'
import { CARE_MODES, careInWords, careModes, countFilters, readableForm, searchRequest, urgencyIn } from './searchForm'
import type { SearchForm } from './searchForm'
import { hasAddress, searchPlace } from './searchPlace'
import { searchVisitor } from './searchVisitor'
import { askPlatformSuggestions, askServiceSuggestions } from './suggestions'
import type { SearchSuggestion } from './suggestions'
import { urgentSearch } from './urgentSearch'
import { vaccinationSearch } from './vaccinationSearch'

const {
  APP_SECTION, BACK_PARAMS_FOR_DOCTORS, CLIENT_SLUGS, DOCTOR_TEXT, FACILITY_SEARCH_MIXPANEL_TEXT, LOCATION_CONSTANTS: { CITY_STATE_ID, HOME_ADDRESS_ID },
  numericConstants: { SEARCH_MINIMUM_CHARACTERS }, SOMEONE_ELSE, SORT_OPTIONS, templateUrls, USER_INTERACTIONS,
} = OV_CONSTANTS
const EVENT = 'Providers - Find Care - '
const SEARCHED = 'Searched for Doctor Name, Specialty, Facility'
const never = new Promise<never>(() => {})
/** What led to a search, as analytics call it. */
const SEARCH_TYPES = { auto: 'Auto Search', myDoctors: 'My Doctors', freeText: 'Free Text Search' }
/** A search for a provider whom the member described on `add_doctor_facility`. */
type Described = SearchForm & { doctor_facility_choice?: string, first_name?: string, last_name?: string, name?: string }

/** What differs between the routes of this page. */
interface SearchScreen {
  heading: string
  placeholder?: string
  /** Lists the member's own providers. */
  isOwn?: true
  /** Members can't change the search. */
  isFixed?: true
  records?: ReturnType<typeof recordsOfResults>
  arrived?(found: CareResult[], page: number): void
  /** Called if there is no place to search from. */
  askForAddress?(): Promise<never>
}

export function FindADoctorCtrl(services: Services, { params }: ScreenInputs) {
  const {
    $featureFlags, accountsService, appStorage, commonFilterUtils, commonUtils, doctorFactory, doctorsService,
    dynamicSettingsService, loginFactory, mixPanelService, modalService, profileService, reziRireService, userInteractionService,
    virtualHealthService,
  } = services
  const words = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  const usesService = !!$featureFlags.fetchedFeatureFlags.useProviderSearchService
  if (usesService) commonUtils.checkShowEmergencyBanner()
  const isGuest = appStorage.get('is_guest_session', false)
  const isForVaccination = isVelmont() && params.isCovidVaccineFlow === true
  const back = readWayBack()
  const incoming = params.providerData ? readableForm(commonUtils.decodeParams(params.providerData) as Described) : undefined
  const isDoctorWanted = incoming?.doctor_facility_choice === DOCTOR_TEXT

  const screens: Record<string, () => SearchScreen> = {
    doctors_list: () => ({
      heading: commonUtils.getTranslatedTitle('doctors_list'), isOwn: true,
      placeholder: usesService ? undefined : translate('Search for Providers'),
      arrived(found, page) { if (page === 1 && !isGuest) void introduce(found.length > 0) },
    }),
    find_a_doctor: () => ({
      heading: isForVaccination ? translate('Vaccination Locations') : commonUtils.getTranslatedTitle('find_a_doctor'),
      askForAddress: isGuest ? undefined : askForAddress,
    }),
    find_a_doctor_mrc_flow() {
      const records = recordsOfResults(services)
      return {
        heading: translate('Find your Provider'), records,
        arrived(found) {
          const readable = found.filter(({ isUnreadable }) => !isUnreadable)
          if (readable.length) void records.load(readable)
        },
      }
    },
    add_doctor_suggestion: () => ({
      heading: translate(!isDoctorWanted ? 'Add a Facility' : isVelmont() ? 'Add a provider' : 'Add a Doctor'), isFixed: true,
      arrived(found, page) { if (page === 1 && !found.length) addByHand(true) },
    }),
  }
  const screenName = router.globals.current.name!
  const screen = screens[screenName]!()
  titlePage(() => (isForVaccination || screen.isFixed) && screen.heading)
  /** The member knows whom they look for, so the distance has no limit. */
  const isKnown = screen.isOwn || screen.isFixed
  const isForAnyAge = isKnown || !!screen.records || pickProvider(back).isPicking
  /** Whether results are rows from the platform's search. These name the practice, by which members recognise a provider. */
  const hasRows = !usesService || !!screen.records || !!screen.isFixed

  const scope = {
    isMyProviders: screen.isOwn, isRecordsFlow: !!screen.records, doctorsOnly: !!params.doctorsOnly || undefined,
    clientProvidersOnly: params.clientProvidersOnly as boolean | null ?? isVelmont(),
  }
  const here = whileHere()
  const visitor = searchVisitor(services, params.userData, isForAnyAge)
  const nextSearch = urgentSearch(visitor.usual)
  const place = searchPlace(services, { isGuest })
  /** Whether the search box contains the kind of care. Otherwise its placeholder names it. */
  let namesCare = usesService
  let careInBox = ''
  let usualFilters: Record<string, boolean> = {}
  /** Whether the member hasn't searched yet: the address has no search, or only the page's first one. */
  let isBeginning = !params.isVirtual && (!incoming || params.providerData === beginningOf(screenName)?.providerData)
  const usualType = isKnown ? 'myDoctors' : 'auto'
  let searchType = params.mixPanelType as keyof typeof SEARCH_TYPES | undefined ?? usualType
  const track = (event: string, properties?: Record<string, unknown>) => mixPanelService.trackEvent(EVENT + event, properties)

  const wasOnMap = rememberPlace(screenName, (): boolean => vm.isOnMap)
  const vm = reactive({
    usesService, isForVaccination, screen,
    /** Results are cards, from which members can book. */
    hasCards: !hasRows || isForVaccination,
    results: endlessList<CareResult>(findPage),
    shown: computed((): CareResult[] => usesService && isKnown
      ? [...vm.results.rows].sort((a, b) => (a.details.distance ?? Infinity) - (b.details.distance ?? Infinity)) : vm.results.rows),
    places: computed((): ReturnType<typeof mapPlaces> => mapPlaces(vm.shown)),
    actions: resultActions(services, current),
    vaccinations: vaccinationSearch(services, search),
    isBack: BACK_PARAMS_FOR_DOCTORS.includes(back.back!),
    searchText: '',
    placeholder: screen.placeholder ?? translate('Doctor Name, Specialty, Facility'),
    form: {} as SearchForm,
    filterCount: computed((): number => countFilters(vm.form, {
      isMyProviders: screen.isOwn, isLocated: place.isGranted,
      distance: doctorFactory.getDefaultProviderSearchDistance(vm.clientDistance).id,
    })),
    clientDistance: undefined as number | undefined,
    /** The home address failed to load. */
    isHomeUnknown: false,
    isOnMap: wasOnMap ?? params.viewFilter === 'map-view',
    mayAddByHand: true,
    hidesHeart: false,
    banner: undefined as { text: string, redirect_url?: string } | undefined,
    showsTiers: false,
    isUrgentCareBookingDisabled: true,
    /** The page of results that was loaded last. */
    found: undefined as FoundPage | undefined,
    /** The position from which distances count, if known. */
    from: undefined as Position | undefined,
    chosen: undefined as string | undefined,
    filters: undefined as ProviderFilterInputs | undefined,
    search, submit, clear, suggest, select, toggleView, openFilters, applyFilters, choosePlace, goBack,
    addByHand, addDoctorFacility, showWay,
    liveChat: () => loginFactory.liveChat(`${EVENT}Clicked Chat with support`),
    openTiers: () => commonUtils.genericInfoModal({
      heading: translate('Tier 1 vs. Tier 2?'),
      paragraphs: [
        translate('Tier 1 providers belong to your plan’s own network. You pay the least there.'),
        translate('Tier 2 providers are also covered, but cost you more.'),
      ],
    }),
  })

  // The search

  let starting: Promise<void> | undefined
  /** Runs `start` once. After a failure, the next search runs it again. */
  const started = () => starting ??= start().catch((error: unknown) => {
    starting = undefined
    throw error
  })

  function current(): Search {
    const { form, from, isUrgentCareBookingDisabled, showsTiers } = vm
    return {
      // Take the text from `form.search`: the search box may only name the kind of care.
      form, from, request: searchRequest(form, scope, form.search),
      context: {
        locationText: typedPlace(form) || (words.LOCATION_TEXTS as Record<string, string>)[form.locationSelect?.id ?? CITY_STATE_ID]!,
        isSelfPay: form.self_pay, areFavorites: usesService && screen.isOwn, showsTiers, isForVaccination, isUrgentCareBookingDisabled,
      },
    }
  }

  async function findPage(page: number): Promise<FoundPage> {
    await here(started())
    const { form } = vm
    if (page === 1) {
      vm.chosen = undefined
      vm.isHomeUnknown = false
      const isLocated = await here(place.locate(form)).catch((error: unknown) => {
        vm.isHomeUnknown = true
        throw error
      })
      if (!isLocated && screen.askForAddress) return screen.askForAddress()
      if (form !== vm.form) return never
      // `isVirtual` of the link is among the filters now, so drop it from the address.
      const noted = {
        providerData: commonUtils.encodeParams({ ...form, search: form.search || undefined }), isVirtual: undefined, mixPanelType: undefined,
      }
      if (!screen.isFixed) void noteInAddress(noted, isBeginning)
      vm.from = undefined
      if (isUnknownCity(form)) return { results: [], next: false, total: 0, count: '0' }
      // Vaccinations are searched for in a whole state, so they need no position.
      if (!isForVaccination) {
        const located = place.pointOf(form).catch(() => undefined).then((from) => { if (form === vm.form) vm.from = from })
        // The provider-search service needs the position in its request. The platform's search, whose results are rows, doesn't.
        if (!hasRows) await here(located)
      }
    }
    const reached = page > 1 && { held: vm.results.rows.length, before: vm.found }
    const answer = await here(engineFor(form)(services, { ...current(), ...reached }, page))
    if (form !== vm.form) return never
    // Without results, keep the specialities to choose from.
    answer.specialities ??= vm.found?.specialities
    vm.found = answer
    if (isVelmont() && !usesService && form.search) countNpis(page, answer.results)
    if (page === 1) countSearch(answer.total)
    // Telehealth comes first, and again where its distance puts it, so drop the second one.
    else answer.results = answer.results.filter(({ key }) => vm.results.rows.every((row) => row.key !== key))
    for (const result of answer.results) {
      result.details.bookAppointmentClick = () => vm.actions.book(result)
      result.details.handleReserveMySpot = () => vm.actions.reserve(result)
    }
    screen.arrived?.(answer.results, page)
    return answer
  }

  /**
   * Whether the search has a distance but no position, so that the service would return providers from
   * anywhere. Only searches for recommended facilities, or by guests without a place, may do that.
   */
  const isNowhere = ({ distance, locationSelect, recommendedFacilityIds }: SearchForm) =>
    !!distance && !vm.from?.latitude && !recommendedFacilityIds && !(isGuest && locationSelect?.id === HOME_ADDRESS_ID)

  function engineFor(form: SearchForm) {
    if (hasRows) return askPlatform
    if (isForPlatform(form)) return askPlatformInstead
    if (screen.isOwn) return askForOwn
    // The service can't leave out facilities, and without a position it finds providers anywhere. The platform then searches instead.
    return scope.doctorsOnly || isNowhere(form) ? askPlatformInstead : askService
  }

  let npis: (string | null)[] = []
  /** Velmont only: tracks the NPIs of all results so far. */
  function countNpis(page: number, found: CareResult[]) {
    npis = [...page === 1 ? [] : npis, ...found.map(({ details }) => details.npi as string | undefined ?? null)]
    const filters = { ...current().request, page }
    track(SEARCHED, { type: SEARCH_TYPES[searchType], searchTerm: filters.search, filters, npiList: npis })
  }

  /** Tracks searches for only providers or only facilities. */
  function countSearch(results: number) {
    const type = SEARCH_TYPES[searchType]
    const event = scope.doctorsOnly ? 'My Health - Find a Provider - Clicked Next'
      : vm.form.only_facility_data && FACILITY_SEARCH_MIXPANEL_TEXT
    if (!event) return
    const {
      condition: conditions, distance, facilities, gender, in_person_or_virtual, languages, programs, search: name,
      speciality: specialty, treatment: treatments, zipcode,
    } = current().request
    mixPanelService.trackEvent(event, {
      name, type, is_client_providers_only: scope.clientProvidersOnly || undefined,
      other: {
        results, specialty, zipcode, distance, conditions, treatments, programs, facilities, languages, gender, in_person_or_virtual,
      },
    })
  }

  /** Replaces the form, so that answers to an older one are recognised and dropped. */
  function search(changes: SearchForm = {}, type: keyof typeof SEARCH_TYPES = usualType): void {
    searchType = type
    isBeginning = false
    // The failure may be about a provider who isn't in the new results.
    vm.actions.selecting.failure = undefined
    vm.form = { ...vm.form, ...changes }
    void vm.results.restart()
  }

  async function submit(text: string, type: keyof typeof SEARCH_TYPES = 'freeText') {
    if (!usesService && text && text.length < SEARCH_MINIMUM_CHARACTERS) return
    // Wait for `start`, which would overwrite an early search.
    await here(Promise.resolve(starting).catch(() => {}))
    vm.searchText = text
    if (screen.isOwn && text.length >= SEARCH_MINIMUM_CHARACTERS) {
      const providerData = commonUtils.encodeParams({ ...vm.form, ...nextSearch(vm.form, { search: text }) })
      void openPage('find_a_doctor', { providerData, mixPanelType: type })
      return
    }
    // The text may be a speciality. Drop the earlier one, since no provider would match both.
    const isCare = careModes.some((mode) => vm.form[mode]) || vm.form.specialities?.length || vm.form.specialityName?.length
    const changes = { ...isCare && namesCare && leaveCare(), ...text && text !== vm.form.search && { covid_testing_location: undefined }, search: text }
    search(nextSearch(vm.form, changes), text.length < SEARCH_MINIMUM_CHARACTERS ? usualType : type)
  }
  function clear() {
    track('Clear Search Type')
    void submit('')
  }

  /** Drops the kind of care before a search for something else. */
  function leaveCare(): SearchForm {
    careInBox = ''
    nameForAnalytics()
    void loadChoices(usualFilters)
    return {
      specialities: undefined, specialityName: undefined, only_facility_data: undefined, recommendedFacilityIds: undefined,
      ...Object.fromEntries(careModes.map((mode) => [mode, undefined])),
      ...!vm.form.visit_for && vm.form.patientAge == null && visitor.self(),
    }
  }

  function suggest(text: string) {
    track(SEARCHED, usesService ? { search: text, search_as_you_type: {}, client: serviceClient() } : {})
    return usesService ? askServiceSuggestions(text) : askPlatformSuggestions(text, searchRequest(vm.form, { ...scope, isMyProviders: false }))
  }
  function select(suggestion: SearchSuggestion) {
    if (usesService || suggestion.isSpeciality) return submit(suggestion.label, usesService ? 'freeText' : 'auto')
    vm.actions.open(!!suggestion.is_practice, { id: suggestion.id })
  }

  // Start

  async function start() {
    const [features, profile, settings] = await here(Promise.all([
      dynamicSettingsService.clientFeatures(),
      // Only vaccinations need the profile: members get them in their own state.
      isGuest ? undefined : profileService.getProfile().catch((error: unknown) => { if (isForVaccination) throw error }),
      // If the settings can't be read, the facility's own booking page opens.
      dynamicSettingsService.memberDynamicSettings().catch((): MemberSettings => ({ urgent_care_appointment_booking_disabled: true })), place.probe(),
    ]))
    if (profile && !hasAddress(profile)) place.choices = place.choices.filter(({ id }) => id !== HOME_ADDRESS_ID)
    const specifications = features.provider_search?.client_specifications
    vm.showsTiers = profile?.client_slug === CLIENT_SLUGS.BROOKHALE_EMPLOYEE
    vm.isUrgentCareBookingDisabled = !!settings.urgent_care_appointment_booking_disabled
    vm.banner = settings.banner_section?.[APP_SECTION.DOCTORS_SECTION]
    vm.mayAddByHand = !specifications?.show_client_providers_only && mayChange('doctors')
    vm.hidesHeart = !isKnown && !!specifications?.hide_favorite_icon_on_search_results_page
    vm.clientDistance = specifications?.default_distance
    namesCare ||= !!features.general_settings?.enable_find_care_search
    if (isForVaccination) {
      nameForAnalytics()
      const form = vm.vaccinations.begin(settings, profile?.state)
      if (!form) return never
      // The search in the address may be another member's, or older than the answer about allergies, so `form` overrides it.
      vm.form = { ...visitor.own(incoming), ...form }
      return
    }

    const wanted: Described = { ...visitor.own(incoming) }
    let filterList = usualFilters = features.provider_search_filters ?? {}
    for (const mode of careModes) {
      const [key, name] = CARE_MODES[mode]
      const setting = features.care_provider_settings?.[key]
      if (!setting?.enabled) wanted[mode] = undefined
      if (!wanted[mode]) continue
      filterList = setting!.provider_search_filters ?? filterList
      if (!namesCare) vm.placeholder = translate(name)
    }
    nameForAnalytics(careModes.find((mode) => wanted[mode]))
    // The service knows specialities by name, so add the names of those that the search has by id.
    if (usesService && wanted.specialities?.length && !wanted.specialityName?.length) {
      wanted.specialityName = (await here(everySpeciality(services))).flatMap(({ id, name }) => wanted.specialities!.includes(id) ? name : [])
    }
    vm.form = { ...usualForm(wanted), ...Object.fromEntries(Object.entries(wanted).filter(([, value]) => value !== undefined)) }
    const isAskedFor = usesService || wanted.specialities?.length
    if (namesCare && isAskedFor && !wanted.search && typeof wanted.specialityName === 'string') careInBox = careInWords(wanted.specialityName)
    // Keep what the member is typing already.
    vm.searchText ||= careInWords(wanted.search) || careInBox
    if (screen.isFixed) {
      if (!incoming) {
        void leadBack('dashboard', {}, { replace: true })
        return never
      }
      vm.form.search = isDoctorWanted ? `${wanted.first_name} ${wanted.last_name}` : wanted.name
    }

    const choices = loadChoices(filterList)
    if (params.isVirtual) {
      const virtual = commonUtils.get_virtual_choice_id((await here(choices) ?? {}) as never)
      if (virtual !== undefined) vm.form.in_person_or_virtual = [virtual]
    }
    if (isGuest) visitor.ask(vm.form, search, giveUp)
  }

  function nameForAnalytics(mode?: typeof careModes[0]) {
    if (mode === 'isUrgentCare') commonUtils.updateMixpanelText('Find Care', 'Urgent Care - Search Results or Location Profile')
    else commonUtils.updateMixpanelText(mode ? `Providers - ${CARE_MODES[mode][1]}` : 'Find Care', 'Search Results')
  }

  function usualForm(wanted: SearchForm): SearchForm {
    const { current_location, home_address } = words.LOCATION_CHOICES
    const { isEmergency, isUrgent } = urgencyIn(wanted)
    return {
      locationSelect: !incoming || place.isGranted || isGuest ? current_location : home_address,
      distance: isKnown ? undefined : doctorFactory.getDefaultProviderSearchDistance(vm.clientDistance),
      ...isVelmont() && { sort_by: commonFilterUtils.getSortingChoice(isUrgent ? SORT_OPTIONS.DISTANCE : SORT_OPTIONS.RELEVANCE) },
      // A search from the member's own providers names the patient without an age, so add it.
      ...!isEmergency && wanted.visit_for?.userData?.id !== SOMEONE_ELSE && visitor.usual(wanted.patientAge),
    }
  }

  let wantedFilters: Record<string, boolean>
  async function loadChoices(filterList: Record<string, boolean>): Promise<ProviderFilterChoices | undefined> {
    wantedFilters = filterList
    const names = Object.keys(filterList).filter((name) => filterList[name])
    const askInsurances = () => reziRireService.getProviderInsurance(isVelmont() ? { client_specific_data: true } : {}, true).catch(() => [])
    const [choices, states] = await Promise.all([
      doctorsService.providerFilterChoices({ filter_options: names }, true).catch(() => vm.filters?.choices),
      accountsService.getStateOptions().catch(() => [] as StateOption[]),
      doctorsService.getSpecialties(), askInsurances(),
    ])
    if (filterList !== wantedFilters) return choices
    vm.filters = {
      choices, states, filterList, usesService, isMyProviders: !!screen.isOwn, radiusChoices: words.RADIUS_CHOICES,
      clientDistance: vm.clientDistance, isForAnyAge,
      /** A getter: after a failure, the next use sends a new request. */
      get insurances() { return askInsurances() },
      get locationChoices() { return place.choices },
      get specialityNames() { return vm.found?.specialities },
    }
    return choices
  }

  let addressQuestion: { close(): void } | undefined
  async function askForAddress() {
    // The client may have a default place. If its settings failed to load, the next try reads them again.
    if ((await here(dynamicSettingsService.clientFeatures())).status !== undefined) {
      dynamicSettingsService.forgetFailures()
      vm.isHomeUnknown = true
      throw new Error('Nobody knows from where to search.')
    }
    if (await mayAddAddress()) {
      const question = modalService.open({ templateUrl: templateUrls.genericInfoModal, controller: 'AddAddressModalCtrl' })
      addressQuestion = question
      question.result.catch(giveUp)
    } else {
      const states = await here(accountsService.getStateOptions().catch(() => []))
      const question = commonUtils.openLocationFilterModal([...words.RADIUS_CHOICES], place.choices, states, {
        distance: vm.form.distance, locationSelect: words.LOCATION_CHOICES.zip_code,
      }, 'Location')
      addressQuestion = question
      // The dialog closes without a place once the device is located.
      question.result.then((chosen) => { if (chosen) search({ ...chosen }) }, giveUp)
    }
    return never
  }
  /** Whether the member may add a home address. Some clients manage profiles themselves, and not every helper may change them. */
  async function mayAddAddress() {
    if (!mayChange('profileSettings')) return false
    const { client_info } = await here(dynamicSettingsService.memberDynamicSettings().catch((): MemberSettings => ({})))
    return client_info?.is_profile_editable !== false
  }
  /** Leaves the page if a required question is dismissed, but not if it closed because another page opens. */
  function giveUp() { if (!router.globals.transition) goBack() }

  services.locationFactory.whenAllowed(() => {
    // Keep a place that the member chose.
    if (!addressQuestion && place.isChosen(vm.form)) return
    addressQuestion?.close()
    addressQuestion = undefined
    search({ locationSelect: words.LOCATION_CHOICES.current_location })
  })

  async function introduce(hasDoctors: boolean) {
    const [enabled, settings] = await Promise.all([
      virtualHealthService.hasPermission(), dynamicSettingsService.memberDynamicSettings().catch(() => undefined),
    ])
    if (router.globals.current.name !== screenName) return
    await userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_DOCTORS_SECTION_EXPLAINER_MODAL, {
      templateUrl: templateUrls.listViewExplainerModal, controller: 'DoctorsSectionExplainerModalCtrl',
      resolve: {
        hasDoctors, telemedecineDetails: { enabled, telemedicinePartners: settings?.client_info?.telemedicine_partners },
      },
    })
  }

  // Filters and map

  function openFilters() {
    track('Clicked Filter')
    modalService.open({
      templateUrl: templateUrls.filterProviderModal, controller: 'FilterProviderModalCtrl', resolve: { filters: vm.filters!, form: vm.form },
    }).result.then(applyFilters, () => {})
    // Load failed lists again, for the next time that the filters open.
    void loadChoices(wantedFilters)
  }
  function applyFilters(form: SearchForm) {
    vm.form = form
    if (careInBox && careInBox !== careInWords(String(form.specialityName))) {
      if (vm.searchText === careInBox) vm.searchText = ''
      careInBox = ''
    }
    // Include what was typed in the search box meanwhile.
    search({ search: vm.searchText === careInBox ? '' : vm.searchText })
  }

  function toggleView(isOnMap: boolean) {
    mixPanelService.trackEvent(isOnMap ? 'Clicked on map icon' : 'Clicked on list icon')
    vm.isOnMap = isOnMap
    void noteInAddress({ viewFilter: isOnMap ? 'map-view' : undefined })
  }

  let list: { dismiss(): void } | undefined
  // Close the list of a place's providers. Otherwise it would cover the page that opens after a booking.
  onScopeDispose(() => list?.dismiss())
  const resultsAt = (id?: string) => vm.places.find((one) => one.id === id)?.results ?? []
  function choosePlace(id?: string) {
    // Velmont only, on wide screens: a place's providers are listed on the map.
    const hasPanel = isVelmont() && !commonUtils.isMobileView()
    // A click beside the pins closes the list of a place's providers, but not the card of a single provider.
    if (!id && hasPanel && resultsAt(vm.chosen).length === 1) return
    vm.chosen = id
    // The failure was about another place.
    vm.actions.selecting.failure = undefined
    const here = resultsAt(id)
    if (here.length === 1 && !here[0]!.isFacility) track('Map View - Clicked Provider Pin')
    if (here.length < 2 || hasPanel) return
    list = modalService.open({
      templateUrl: templateUrls.providersListModal,
      resolve: {
        results: here, tellsMore: vm.form.isPrimaryCare, hidesHeart: vm.hidesHeart, selecting: vm.actions.selecting,
        openProfile: vm.actions.openProfile, select: vm.actions.select, showWay,
      },
    })
  }
  function showWay({ latitude, longitude, ...address }: CardAddress) {
    if (!latitude || !longitude) return
    void commonUtils.openMapsModal(
      latitude, longitude, '', `${translate('Start your drive to')} ${commonUtils.getFullAddress(address)}`,
      vm.from?.latitude ?? undefined, vm.from?.longitude ?? undefined)
  }

  // Navigation

  function goBack() {
    if (back.back === 'add_doctor_facility') {
      mixPanelService.trackEvent(`Providers - ${params.doctorsOnly ? 'Add a Doctor' : 'Add Facility'} - Clicked Back`)
    }
    void leadBack('dashboard')
  }

  function addDoctorFacility() {
    track('Clicked Add a Provider Manually')
    void openPage('add_doctor_facility', { doctorsOnly: params.doctorsOnly })
  }

  /** Opens the form for a new provider, which replaces this page in the history if nobody similar was found. */
  function addByHand(nobodyFound = false) {
    const { first_name, last_name, name, zipcode } = incoming ?? {}
    mixPanelService.trackEvent(`Providers - Add a Doctor - Clicked I don't see my ${isDoctorWanted ? 'doctor' : 'facility'}`)
    const form = nobodyFound ? { replace: true, wayBack: { back: back.back, params: back.params } } : {}
    if (isDoctorWanted) void openPage('doctor_add', { doctorFirstName: first_name, doctorLastName: last_name, zipcode }, form)
    else void openPage('facility_add_edit', { page: 'add', facilityName: name, zipcode }, form)
  }

  return vm
}
export type FindADoctorCtrl = ReturnType<typeof FindADoctorCtrl>
