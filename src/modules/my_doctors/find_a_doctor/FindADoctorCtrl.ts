import { computed, reactive, toRefs } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { endlessList } from '@/core/loading/endlessList'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage, openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import type { ClientFeatures, MemberSettings } from '@/core/settings/records'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import type { StateOption } from '@/modules/login/accountsService'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import type { CardAddress } from '@/shared/doctor_card/providerCardDetails'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { VisitForSelection } from '@/shared/visit_for/visitForSelection'
import type { ProviderFilterInputs } from '../provider_filters/providerFilters'
import type { Position, ProviderFilterChoices } from '../providerRecords'
import type { RecordsButton } from '../mrcUtils'
import type { MrcStatus } from '../recordConnections'
import { mapPlaces } from './careResult'
import type { CareResult } from './careResult'
import { askForOwn, askPlatform, askPlatformInstead, askService, everySpeciality, isForPlatform } from './engines'
import type { FoundPage, Search } from './engines'
import { resultActions } from './resultActions'
import { countFilters, readableForm, searchRequest } from './searchForm'
import type { SearchForm } from './searchForm'
import { searchPlace } from './searchPlace'
import { askPlatformSuggestions, askServiceSuggestions } from './suggestions'
import type { SearchSuggestion } from './suggestions'
import { vaccinationSearch } from './vaccinationSearch'

const {
  APP_SECTION, BACK_PARAMS_FOR_DOCTORS, CLIENT_SLUGS, DOCTOR_TEXT, FACILITY_SEARCH_MIXPANEL_TEXT, ISO_DATE_FORMAT, LOCATION_CONSTANTS: { CITY_STATE_ID, ZIPCODE_ID },
  numericConstants: { SEARCH_MINIMUM_CHARACTERS }, SORT_OPTIONS, specialities: { emergencyCare, urgentCare }, templateUrls, USER_INTERACTIONS,
} = OV_CONSTANTS
const EVENT = 'Providers - Find Care - '
/** Each kind of care, as the client's settings and members name it. */
const CARE_MODES = {
  isPrimaryCare: ['primary_care', 'Primary Care'], isUrgentCare: ['urgent_care', urgentCare],
  isEmergencyCare: ['emergency_care', emergencyCare],
  isAdultVaccine: ['adult_covid_or_flu_vaccines', 'Adult Vaccines & COVID Testing'],
  isCovidProvider: ['employee_covid_testing', 'Velmont Employee COVID Testing'],
} as const
const careModes = Object.keys(CARE_MODES) as (keyof typeof CARE_MODES)[]

/** What the member writes of a provider who is still to be found. */
type Described = SearchForm & { doctor_facility_choice?: string, first_name?: string, last_name?: string, name?: string }

/** Finds providers and facilities, and lists the member's own. */
export function FindADoctorCtrl(services: Services, { params }: ScreenInputs) {
  const {
    $featureFlags, accountsService, appStorage, commonFilterUtils, commonUtils, doctorFactory, doctorsService,
    dynamicSettingsService, loginFactory, mixPanelService, modalService, mrcUtils, profileService,
    reziRireService, userInteractionService, virtualHealthService,
  } = services
  const { rootScope } = Orvia
  const screen = router.globals.current.name!
  const words = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  const usesService = !!$featureFlags.fetchedFeatureFlags.useProviderSearchService
  const isGuest = appStorage.get('is_guest_session', false)
  const member = appStorage.get<UserInfo>('user_info') ?? {}
  const isMyProviders = screen === 'doctors_list' || screen === 'add_doctor_suggestion'
  const isSuggestion = screen === 'add_doctor_suggestion'
  const isRecordsFlow = screen === 'find_a_doctor_mrc_flow'
  const isForVaccination = isVelmont() && params.isCovidVaccineFlow === true
  const scope = {
    isRecordsFlow, doctorsOnly: !!params.doctorsOnly || undefined,
    clientProvidersOnly: !!(params.clientProvidersOnly ?? isVelmont()) || undefined,
  }
  const back = readWayBack()
  const incoming = params.providerData ? readableForm(commonUtils.decodeParams(params.providerData) as Described) : undefined
  const visitor = commonUtils.decodeParams(params.userData) as { selectedUserId?: string, selectedUserName?: string, dateOfBirth?: string }
  const place = searchPlace(services, { isGuest })
  const vaccinations = vaccinationSearch(services, (changes) => search(changes))
  /** The box names the kind of care that is searched for, until members search for something else. */
  let namesCare = usesService
  const track = (event: string, properties?: Record<string, unknown>) => mixPanelService.trackEvent(EVENT + event, properties)

  const wasOnMap = rememberPlace(screen, (): boolean => vm.isOnMap)
  const vm = reactive({
    usesService, isMyProviders, isSuggestion, isRecordsFlow, isForVaccination,
    isBack: BACK_PARAMS_FOR_DOCTORS.includes(back.back!),
    heading: isMyProviders && !isSuggestion ? commonUtils.getTranslatedTitle(screen)
      : isRecordsFlow ? translate('Find your Provider') : isForVaccination ? translate('Vaccination Locations') : commonUtils.getTranslatedTitle('find_a_doctor'),
    searchText: '',
    placeholder: isMyProviders ? translate('Search for Providers') : translate('Doctor Name, Specialty, Facility'),
    form: {} as SearchForm,
    filterCount: computed((): number => countFilters(vm.form, {
      isMyProviders, isLocated: place.isGranted, distance: vm.clientDistance,
    })),
    clientDistance: undefined as number | undefined,
    isOnMap: wasOnMap ?? params.viewFilter === 'map-view',
    mayAddByHand: true,
    hidesHeart: false,
    banner: undefined as { text: string, redirect_url?: string } | undefined,
    showsTiers: false,
    isUrgentCareBookingDisabled: true,
    /** The last page that came. */
    found: undefined as FoundPage | undefined,
    /** From where distances count, as far as it is known. */
    from: undefined as Position | undefined,
    chosen: undefined as string | undefined,
    recordButtons: {} as Record<string, { buttons: RecordsButton[], status?: MrcStatus }>,
    /** Whose records are asked for. */
    connecting: undefined as string | undefined,
    filters: undefined as ProviderFilterInputs | undefined,
    search, submit, suggest, select, toggleView, openFilters, applyFilters, choosePlace, openRecords, findDoctor, goBack,
    addByHand, addDoctorFacility, showWay, openBanner,
    viewAuthorizations: () => { void openPage('medical_connection_list') },
    liveChat() {
      track('Clicked Chat with support')
      loginFactory.liveChat()
    },
    openTiers: () => commonUtils.genericInfoModal({
      heading: translate('Tier 1 vs. Tier 2?'),
      paragraphs: [
        translate('Tier 1 providers belong to your plan’s own network. You pay the least there.'),
        translate('Tier 2 providers are covered, too, and cost you more.'),
      ],
    }),
  })

  const locationText = () => {
    const { city, locationSelect, state, zipcode } = vm.form
    if (locationSelect?.id === CITY_STATE_ID) return [city, state?.displayText].filter(Boolean).join(', ')
    if (locationSelect?.id === ZIPCODE_ID && zipcode) return zipcode
    return (words.LOCATION_TEXTS as Record<string, string>)[locationSelect?.id ?? CITY_STATE_ID]!
  }
  const bookingUser = () => {
    const { dateOfBirth, userData } = vm.form.visit_for ?? {}
    return {
      dateOfBirth: dateOfBirth ? moment(dateOfBirth).format(ISO_DATE_FORMAT) : '',
      selectedUserId: userData?.id, selectedUserName: userData?.display_text,
    }
  }
  const actions = resultActions(services, () => ({
    form: vm.form, from: vm.from, locationText: locationText(), user: bookingUser(), isRecordsFlow, isForVaccination,
    isGeneralSearch: !careModes.some((mode) => vm.form[mode]), isUrgentCareBookingDisabled: vm.isUrgentCareBookingDisabled,
  }))

  // The search

  const never = new Promise<never>(() => {})
  const started = start()
  const newestPoint = latest()

  const results = endlessList<CareResult>(async (page) => {
    await started
    const { form } = vm
    if (page === 1) {
      vm.chosen = undefined
      if (!await place.locate(form) && screen === 'find_a_doctor' && !isGuest) return askForAddress()
      if (form !== vm.form) return never
      keepInAddress()
      vm.from = undefined
      const point = place.pointOf(form).catch(() => undefined)
      if (usesService) vm.from = await point
      else newestPoint(point).then((from) => { vm.from = from }, () => {})
    }
    const answer = await ask(form, page)
    if (form !== vm.form) return never
    vm.found = answer
    arrived(answer, page)
    return answer
  })
  const shown = computed(() => usesService && isMyProviders
    ? [...results.rows].sort((a, b) => (a.details.distance ?? Infinity) - (b.details.distance ?? Infinity)) : results.rows)
  const places = computed(() => mapPlaces(shown.value))

  function ask(form: SearchForm, page: number) {
    const search: Search = {
      form, from: vm.from,
      // Of a kind of care the speciality is asked for; its name only stands in the box.
      request: searchRequest(form, { ...scope, isMyProviders: screen === 'doctors_list' }, form.search),
      context: {
        locationText: locationText(), isSelfPay: form.self_pay, isMyProviders: screen === 'doctors_list', showsTiers: vm.showsTiers,
        isForVaccination, isUrgentCareBookingDisabled: vm.isUrgentCareBookingDisabled,
      },
    }
    if (!usesService || isRecordsFlow) return askPlatform(services, search, page)
    if (isForPlatform(form)) return askPlatformInstead(services, search, page)
    return screen === 'doctors_list' ? askForOwn(services, search, page) : askService(services, search, page)
  }

  function arrived({ count, results: found }: FoundPage, page: number) {
    if (page === 1) countSearch(count)
    for (const result of found) {
      result.details.bookAppointmentClick = (event) => actions.book(event, result)
      result.details.handleReserveMySpot = (event, url) => { void actions.reserve(event, result, url) }
    }
    if (isSuggestion && page === 1 && !found.length) addByHand(true)
    if (isRecordsFlow && found.length) void loadRecordButtons(found.filter(({ isUnreadable }) => !isUnreadable))
    if (screen === 'doctors_list' && page === 1 && !isGuest) void introduce(found.length > 0)
  }

  /** Searches for providers alone and for facilities alone are counted. */
  function countSearch(results?: string) {
    const event = scope.doctorsOnly ? 'My Health - Find a Provider - Clicked Next'
      : vm.form.only_facility_data && FACILITY_SEARCH_MIXPANEL_TEXT
    if (!event) return
    const {
      condition: conditions, distance, facilities, gender, in_person_or_virtual, languages, programs, search: name,
      speciality: specialty, treatment: treatments, zipcode,
    } = searchRequest(vm.form, scope, vm.form.search)
    mixPanelService.trackEvent(event, {
      name, type: isMyProviders ? 'My Doctors' : name ? 'Free Text Search' : 'Auto Search', is_client_providers_only: scope.clientProvidersOnly,
      other: {
        results, specialty, zipcode, distance, conditions, treatments, programs, facilities, languages, gender, in_person_or_virtual,
      },
    })
  }

  const keepInAddress = () => {
    if (isSuggestion) return
    // What the link asked for at first is among the filters now.
    void noteInAddress({ providerData: commonUtils.encodeParams(vm.form), isVirtual: undefined })
  }
  /** The form is replaced, so that an answer to an earlier one can be told. */
  function search(changes: Partial<SearchForm> = {}) {
    vm.form = { ...vm.form, ...changes }
    void results.restart()
  }

  function submit(text: string) {
    if (!usesService && text && text.length < SEARCH_MINIMUM_CHARACTERS) return
    vm.searchText = text
    if (text) track('Searched for Doctor Name, Specialty, Facility', { searchTerm: text })
    else track('Clear Search Type')
    if (screen === 'doctors_list' && text) {
      const providerData = commonUtils.encodeParams({ ...vm.form, search: text })
      void openPage('find_a_doctor', { providerData })
      return
    }
    // The first search of the member's own leaves a kind of care, whose name stood in the box.
    const isCare = careModes.some((mode) => vm.form[mode]) || typeof vm.form.specialityName === 'string'
    search({ search: text, ...isCare && namesCare && {
      specialities: undefined, specialityName: undefined, only_facility_data: undefined, recommendedFacilityIds: undefined,
      ...Object.fromEntries(careModes.map((mode) => [mode, undefined])),
    } })
  }

  function suggest(text: string) {
    return usesService ? askServiceSuggestions(text) : askPlatformSuggestions(text, searchRequest(vm.form, scope))
  }
  function select(suggestion: SearchSuggestion) {
    if (usesService || suggestion.isSpeciality) return submit(suggestion.label)
    actions.open(!!suggestion.is_practice, { id: suggestion.id })
  }

  // Start

  async function start() {
    const [features, profile, settings] = await Promise.all([
      dynamicSettingsService.clientFeatures().catch(() => ({}) as ClientFeatures),
      isGuest ? {} as MemberProfile : profileService.getProfile().catch(() => ({}) as MemberProfile),
      dynamicSettingsService.memberDynamicSettings().catch(() => ({}) as MemberSettings), place.probe(),
    ])
    const specifications = features.provider_search?.client_specifications
    vm.showsTiers = profile.client_slug === CLIENT_SLUGS.BROOKHALE_EMPLOYEE
    vm.isUrgentCareBookingDisabled = settings.urgent_care_appointment_booking_disabled ?? true
    vm.banner = settings.banner_section?.[APP_SECTION.DOCTORS_SECTION]
    vm.mayAddByHand = !specifications?.show_client_providers_only && mayChange('doctors')
    vm.hidesHeart = !isMyProviders && !!specifications?.hide_favorite_icon_on_search_results_page
    vm.clientDistance = specifications?.default_distance
    namesCare ||= !!features.general_settings?.enable_find_care_search
    if (isForVaccination) {
      const form = vaccinations.begin(settings, profile.state)
      if (!form) return never
      vm.form = { ...form, ...incoming }
      return
    }

    const wanted: Described = { ...incoming }
    let filterList = features.provider_search_filters ?? {}
    for (const mode of careModes) {
      const [key, name] = CARE_MODES[mode]
      const setting = features.care_provider_settings?.[key]
      if (!setting?.enabled) wanted[mode] = undefined
      if (!wanted[mode]) continue
      filterList = setting!.provider_search_filters ?? filterList
      if (!namesCare) vm.placeholder = translate(name)
    }
    nameForAnalytics(careModes.find((mode) => wanted[mode]))
    if (usesService && wanted.specialities?.length && !wanted.specialityName) wanted.specialityName = await namesOf(wanted.specialities)
    vm.form = { ...usualForm(wanted), ...Object.fromEntries(Object.entries(wanted).filter(([, value]) => value !== undefined)) }
    vm.searchText = wanted.search || (namesCare && typeof wanted.specialityName === 'string' ? wanted.specialityName : '')
    if (isSuggestion) describe(wanted)

    const choices = loadChoices(filterList)
    if (params.isVirtual) {
      const virtual = commonUtils.get_virtual_choice_id((await choices) as never)
      if (virtual !== undefined) vm.form.in_person_or_virtual = [virtual]
    }
    if (isGuest) askForVisitor()
  }

  function nameForAnalytics(mode?: typeof careModes[0]) {
    if (screen !== 'find_a_doctor') return
    if (mode === 'isUrgentCare') commonUtils.updateMixpanelText('Find Care', 'Urgent Care - Search Results or Location Profile')
    else commonUtils.updateMixpanelText(mode ? `Providers - ${CARE_MODES[mode][1]}` : 'Find Care', 'Search Results')
  }

  /** The service knows specialities by name. */
  const namesOf = async (ids: number[]) =>
    (await everySpeciality(services)).filter(({ id }) => ids.includes(id)).map(({ name }) => name)
  function usualForm({ isEmergencyCare, isUrgentCare, search }: SearchForm): SearchForm {
    const { current_location, home_address } = words.LOCATION_CHOICES
    const isUrgent = isUrgentCare || isEmergencyCare || search === urgentCare || search === emergencyCare
    const own = visitor.selectedUserId ?? member.uuid
    const birth = visitor.dateOfBirth ?? member.date_of_birth
    return {
      locationSelect: !incoming || place.isGranted || isGuest ? current_location : home_address,
      distance: isMyProviders ? undefined : doctorFactory.getDefaultProviderSearchDistance(vm.clientDistance),
      ...isVelmont() && { sort_by: commonFilterUtils.getSortingChoice(isUrgent ? SORT_OPTIONS.DISTANCE : SORT_OPTIONS.RELEVANCE) },
      ...isVelmont() && rootScope.SCHEDULING_FOR_OTHER && !isEmergencyCare && own && {
        visit_for: {
          userData: { id: own, display_text: visitor.selectedUserName ?? `${member.first_name} ${member.last_name}` },
          dateOfBirth: visitor.dateOfBirth,
        },
        patientAge: birth ? commonUtils.getAgeFromDob(birth) : undefined,
      },
    }
  }

  async function loadChoices(filterList: Record<string, boolean>): Promise<ProviderFilterChoices> {
    const names = Object.keys(filterList).filter((name) => filterList[name])
    const [choices, insurances, states] = await Promise.all([
      doctorsService.providerFilterChoices({ filter_options: names }, true).catch(() => ({}) as ProviderFilterChoices),
      reziRireService.getProviderInsurance(isVelmont() ? { client_specific_data: true } : {}, true).catch(() => [] as InsuranceSelection[]),
      accountsService.getStateOptions().catch(() => [] as StateOption[]),
      doctorsService.getSpecialties(),
    ])
    vm.filters = {
      choices, insurances, states, filterList, usesService, isMyProviders, radiusChoices: words.RADIUS_CHOICES,
      get locationChoices() { return place.choices },
      get specialityNames() { return vm.found?.specialities },
      clientDistance: vm.clientDistance,
    }
    return choices
  }

  /** Guests say first who the visit is for, since care depends on age. */
  function askForVisitor() {
    const { dateOfBirth } = visitor
    const needsAge = vm.form.specialityName || careModes.some((mode) => mode !== 'isEmergencyCare' && vm.form[mode])
    if (!needsAge || dateOfBirth || member.date_of_birth || typeof vm.form.patientAge === 'number') return
    const self = { id: member.uuid ?? '', display_text: translate('Myself') }
    commonUtils.openVisitForModal(
      [self, { id: OV_CONSTANTS.SOMEONE_ELSE, display_text: translate('Someone else') }], { userData: self }, EVENT, 'static', goBack,
    ).result.then((visit_for: VisitForSelection) => search({
      visit_for, patientAge: visit_for.dateOfBirth ? commonUtils.getAgeFromDob(visit_for.dateOfBirth) : undefined,
    }), () => {})
  }

  let addressQuestion: ModalInstance | undefined
  function askForAddress() {
    addressQuestion = modalService.open({ templateUrl: templateUrls.genericInfoModal, controller: 'AddAddressModalCtrl' })
    addressQuestion.result.catch(goBack)
    return never
  }

  services.locationFactory.whenAllowed(() => {
    const { current_location, home_address } = words.LOCATION_CHOICES
    // Nobody is moved away from a place of their own choice.
    if (!addressQuestion && vm.form.locationSelect?.id !== home_address.id) return
    addressQuestion?.close()
    addressQuestion = undefined
    search({ locationSelect: current_location })
  })

  async function introduce(hasDoctors: boolean) {
    const [enabled, settings] = await Promise.all([
      virtualHealthService.hasPermission(), dynamicSettingsService.memberDynamicSettings().catch(() => undefined),
    ])
    if (router.globals.current.name !== screen) return
    await userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_DOCTORS_SECTION_EXPLAINER_MODAL, {
      templateUrl: templateUrls.listViewExplainerModal, controller: 'DoctorsSectionExplainerModalCtrl',
      resolve: {
        hasDoctors, telemedecineDetails: { enabled, telemedicinePartners: settings?.client_info?.telemedicine_partners },
      },
    })
  }
  if (isRecordsFlow) {
    void userInteractionService.openExplainerModal(USER_INTERACTIONS.SPLIT_MRC_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'SplitMRCExplainerModalCtrl',
    })
  }

  // Filters and map

  async function openFilters() {
    track('Clicked Filter')
    const chosen = await modalService.open({
      templateUrl: templateUrls.filterProviderModal, controller: 'FilterProviderModalCtrl',
      resolve: { filters: vm.filters!, form: vm.form },
    }).result.catch(() => undefined)
    if (chosen) applyFilters(chosen)
  }
  function applyFilters(form: SearchForm) {
    vm.form = form
    search()
  }

  function toggleView(isOnMap: boolean) {
    track(isOnMap ? 'Clicked on map icon' : 'Clicked on list icon')
    vm.isOnMap = isOnMap
    if (screen === 'find_a_doctor') void noteInAddress({ viewFilter: isOnMap ? 'map-view' : 'list-view' })
  }

  /** Where there is room, some editions list a place's providers beside their pins until members close the list. */
  const hasPanel = isVelmont() && !commonUtils.isMobileView()
  function choosePlace(id?: string) {
    if (!id && hasPanel) return
    vm.chosen = id
    const here = places.value.find((one) => one.id === id)?.results ?? []
    if (here.length === 1 && !here[0]!.isFacility) track('Map View - Clicked Provider Pin')
    if (here.length < 2 || hasPanel) return
    modalService.open({
      templateUrl: templateUrls.providersListModal,
      resolve: { results: here, tellsMore: vm.form.isPrimaryCare, openProfile: actions.openProfile, showWay },
    })
  }
  function showWay({ latitude, longitude, ...address }: CardAddress) {
    if (!latitude || !longitude) return
    void commonUtils.openMapsModal(
      latitude, longitude, '', `${translate('Start your drive to')} ${commonUtils.getFullAddress(address)}`,
      vm.from?.latitude ?? undefined, vm.from?.longitude ?? undefined)
  }

  // Records

  async function loadRecordButtons(found: CareResult[]) {
    const idsOf = (isFacility: boolean) => found.filter((one) => one.isFacility === isFacility).map(({ platform }) => platform!.result_object.id)
    try {
      const { physicians, practices } = await doctorsService.mrcStatus({
        physician: idsOf(false), practice: idsOf(true), provider_credential_workflow: true,
      })
      for (const { isFacility, key, platform } of found) {
        const status = (isFacility ? practices : physicians)?.[platform!.result_object.id]
        vm.recordButtons[key] = {
          status, buttons: status && mayChange('doctors') ? mrcUtils.getMRCButtonText(status, platform!, rootScope.kinfoldSectionPermissions ?? {}) : [],
        }
      }
    } catch {
      for (const { key } of found) vm.recordButtons[key] = { buttons: [] }
    }
  }

  async function openRecords(result: CareResult, button: RecordsButton) {
    mixPanelService.trackEvent('My Health - Medical Record Connection - Find a Provider - Clicked Get Medical Records')
    vm.connecting = result.key
    try {
      const [settings, profile] = await Promise.all([dynamicSettingsService.memberDynamicSettings(), profileService.getProfile()])
      await mrcUtils.openGetMedicalRecordsButton(
        button, result.platform!, vm.recordButtons[result.key]!.status!, !!profile.is_data_shared_with_client,
        !!settings.display_share_data_with_client_toggle, !!settings.display_commitment_form)?.result
    } catch { /* The dialog was left. */ }
    vm.connecting = undefined
  }

  // Ways on

  function findDoctor() { void openPage('find_a_doctor') }
  function openBanner() {
    if (vm.banner?.redirect_url) openPath(vm.banner.redirect_url)
  }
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

  function describe({ doctor_facility_choice, first_name, last_name, name }: Described) {
    if (!incoming) return void leadBack('dashboard', {}, { replace: true })
    const isDoctor = doctor_facility_choice === DOCTOR_TEXT
    vm.heading = translate(isDoctor ? isVelmont() ? 'Add a provider' : 'Add a Doctor' : 'Add a Facility')
    vm.form = { ...vm.form, search: isDoctor ? `${first_name} ${last_name}` : name }
  }
  /** Who has found nobody like theirs goes straight to the form, which then leads back past this page. */
  function addByHand(nobodyFound = false) {
    const { doctor_facility_choice, first_name, last_name, name, zipcode } = incoming ?? {}
    const isDoctor = doctor_facility_choice === DOCTOR_TEXT
    mixPanelService.trackEvent(`Providers - Add a Doctor - Clicked I don't see my ${isDoctor ? 'doctor' : 'facility'}`)
    const form = nobodyFound ? { replace: true, wayBack: { back: back.back, params: back.params } } : {}
    if (isDoctor) void openPage('doctor_add', { doctorFirstName: first_name, doctorLastName: last_name, zipcode }, form)
    else void openPage('facility_add_edit', { page: 'add', facilityName: name, zipcode }, form)
  }

  return reactive({
    ...toRefs(vm), results, shown, places, openProfile: actions.openProfile, selecting: actions.selecting, selectProvider: actions.select,
    scheduleVaccination: vaccinations.schedule,
  })
}
export type FindADoctorCtrl = ReturnType<typeof FindADoctorCtrl>
