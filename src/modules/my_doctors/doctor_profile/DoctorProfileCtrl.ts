import { computed, reactive, toRefs } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import type { ClientFeatures } from '@/core/settings/records'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { ProviderSearchResponse } from '@/modules/find_care/provider_search/records'
import { getTiersData } from '@/shared/commonUtils/care/getTiersData'
import type { BackParams } from '@/shared/commonUtils/navigation/backParams'
import { roundOffDistance } from '@/shared/commonUtils/text/roundOffDistance'
import { distanceAway } from '@/shared/doctor_card/callToBook'
import { startsIn } from '@/shared/doctor_card/freeTimes'
import type { CardAddress, ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'
import { serviceClient, servicePosition } from '../find_a_doctor/engines'
import type { SearchForm } from '../find_a_doctor/searchForm'
import { pickProvider } from '../pickProvider'
import type { FacilityPracticeLocation, FacilityRecord, HybridDetail, LocationProvider, ProviderDetailParams, ProviderRecord } from '../providerRecords'
import { vaccinationBooking } from '../vaccinationBooking'
import { careOf, facilityLocations, operationHours, providerLocations, providerName } from './profileRecords'
import { recordsOfProfile } from './recordsOfProfile'
import { removeProvider } from './removeProvider'

const { CLIENT_SLUGS, FACILITY_ALIAS_PREFIX, MODAL_SIZE, specialities, templateUrls, THEME_NAME, TIERS, USER_INTERACTIONS } = OV_CONSTANTS
const EVENT = 'Providers - Care Provider Profile - '
const SEEN = `${EVENT}Have you seen this provider MRC gate modal - Clicked `
const ADULT_VACCINE = 'COVID-FLU'

type AnyRecord = { provider?: HybridDetail<ProviderRecord>, facility?: HybridDetail<FacilityRecord> }

/** An address may be damaged, or have been written by hand. */
function parsed(text: unknown): unknown {
  try { return JSON.parse(String(text)) } catch { return undefined }
}

/** The profile of a provider or, with `facilityId`, of a facility. */
export function DoctorProfileCtrl(services: Services, { params }: ScreenInputs) {
  const {
    $featureFlags, appStorage, commonUtils, doctorFactory, doctorsService, dynamicSettingsService, mixPanelService, modalService, myHealthService,
    profileService, providerSearchService, userInteractionService,
  } = services
  const isFacility = params.facilityId !== undefined && params.facilityId !== null
  const flags = $featureFlags.fetchedFeatureFlags
  const back = commonUtils.decodeParams(params.params)
  const searched = commonUtils.decodeParams(back.params?.providerData) as SearchForm
  const pick = pickProvider(services, back.params?.params)
  const waitingFlow = commonUtils.findFinalSuccessState(back)
  // Nobody waits for a facility.
  const isPicking = !isFacility && pick.isPicking
  const isForVaccination = isVelmont() && params.isCovidVaccineFlow === true
  const track = (event: string, properties?: Record<string, unknown>) => mixPanelService.trackEvent(EVENT + event, properties)
  commonUtils.checkShowEmergencyBanner()
  const newest = latest()
  const newestSide = latest()

  const from = params.searchPositionLatitude && params.searchPositionLongitude
    ? { latitude: Number(params.searchPositionLatitude), longitude: Number(params.searchPositionLongitude) } : undefined
  const records = recordsOfProfile(services, !!waitingFlow.state)
  const { claims, encounter, healthTimeline } = Orvia.rootScope.kinfoldSectionPermissions ?? {}
  const maySeeEncounters = healthTimeline?.read && (claims?.read || encounter?.read)

  const vm = reactive({
    isFacility, isPicking, isForVaccination, records,
    title: commonUtils.getTranslatedTitle(isFacility ? 'facility_profile' : 'doctor_profile'),
    mayChange: mayChange('doctors'),
    details: undefined as ProviderCardDetails | undefined,
    favorite: false,
    pcp: false,
    isBusy: false,
    error: undefined as Markup | undefined,
    physicians: [] as LocationProvider[],
    encounters: [] as Awaited<ReturnType<typeof myHealthService.getMedicalHistory>>['medical_history'],
    features: {} as { enable_call_to_schedule?: boolean },
    isProtocolEngineEnabled: false,
    canBookUrgentCare: true,
    toggleFavorite, togglePCP, select, edit, remove, checkCoverage, showWay, openProvider, openDirectory, viewMore, scheduleVaccination, tellFailure,
    called: () => track('Clicked Phone Number'),
    tellOpened,
  })

  // The record

  const profile = loading(async (): Promise<AnyRecord> => {
    const { latitude, longitude } = from ?? {}
    const query: ProviderDetailParams = {
      provider_credential_workflow: true, include_mrc_info: false, mrc_flow: params.mrcFlow === true || undefined, latitude, longitude,
      covid_testing_location: params.covidOnly === true || undefined, covid_vaccine_location: searched.covid_vaccine_location,
      hospital_location_only: searched.hospital_location_only, state: searched.state_code,
    }
    const position = servicePosition(from, Number(params.searchPositionDistance) || undefined)
    if (isFacility) {
      const id = String(params.facilityId)
      const isAlias = params.useAlias === true || !/^\d+$/.test(id)
      const asked = { ...query, use_parent_org: true, is_alias: isAlias || undefined }
      const [facility, settings, features] = await Promise.all([
        flags.providerSearchServiceDetails && isAlias
          ? doctorsService.facilityDetailPssHybrid(id, asked, serviceClient(), position ?? { distance: 50, lat: 0, lon: 0 })
          : doctorsService.facilityDetail(id.replace(FACILITY_ALIAS_PREFIX, ''), asked),
        dynamicSettingsService.memberDynamicSettings().catch(() => undefined), dynamicSettingsService.clientFeatures(),
      ])
      vm.canBookUrgentCare = !settings?.urgent_care_appointment_booking_disabled
      showFacility(facility, isForVaccination ? undefined : features.care_provider_settings)
      return { facility }
    }
    const asked = {
      ...query, is_npi: params.useNpi === true || undefined,
      physician_practice_location_id: back.physician_practice_location_id as number | undefined,
    }
    const provider = flags.providerSearchServiceDetails && params.useNpi
      ? await doctorsService.doctorProfilePssHybrid(params.doctorId as number, asked, serviceClient(), position)
      : await doctorsService.doctorProfile(params.doctorId as number, asked)
    showProvider(provider)
    return { provider }
  })
  const record = computed(() => profile.data?.provider ?? profile.data?.facility)

  const common = ({ benefit_tier, favorite, is_preferred, miles, rating_data }: HybridDetail<ProviderRecord> | HybridDetail<FacilityRecord>) => ({
    isProfileView: true, isFacility, favorite, logo: is_preferred, ratingData: rating_data, benefit_tier: benefit_tier as 1 | 2 | undefined,
    distance: typeof miles === 'number' ? roundOffDistance(miles) : undefined, locationText: params.locationText as string | undefined,
  })

  function showProvider(provider: HybridDetail<ProviderRecord>) {
    const { can_book_appointment, id, next_available_appointment, npi, pcp, specialities: own = [], user } = provider
    const isPrimaryCare = !!provider.is_primary_care
    vm.favorite = !!provider.favorite
    vm.pcp = !!pcp
    vm.details = {
      ...common(provider), id, npi, user, name: providerName(user), desg: own.map(({ name }) => name).join(', '),
      speciality: [...own].sort((a, b) => a.id - b.id)[0]?.name ?? '', profileImage: user.profile_pic,
      phone: user.phone, providerPhone: user.phone, isPrimaryCare: !!pcp, practiceLocations: providerLocations(provider),
      network_type: getTiersData(provider).network_type, bookable: provider.providers?.results?.[0]?.bookable,
      canBookAppointment: !searched.self_pay && !!can_book_appointment && mayChange('scheduling'),
      nextAvailableAppointment: next_available_appointment, bookAppointmentClick: book,
      providerService: flags.useProviderSearchService && isPrimaryCare ? providerSearchService : undefined,
    }
    Orvia.rootScope.pageTitle = user.full_name
    void complete(id, vm.details.name)
    if (params.openBookAppointmentModal === true) book()
    else if (!appStorage.get('is_guest_session', false)) {
      void userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_DOCTORS_PROFILE_EXPLAINER_MODAL, {
        templateUrl: templateUrls.simpleListExplainerModal, controller: 'DoctorsProfileExplainerModalCtrl', size: MODAL_SIZE.SIZE_414,
        windowClass: 'animate-bottom',
      })
    }
  }

  function showFacility(facility: HybridDetail<FacilityRecord>, offeredCare: ClientFeatures['care_provider_settings']) {
    const { id, is_lab, name, parent_organization, provider_sub_type_name, specialities: own = [] } = facility
    vm.favorite = !!facility.favorite
    vm.details = {
      ...common(facility), id, name, profileImage: facility.icon_url, ...careOf(facility, offeredCare),
      desg: name.includes('Telehealth Urgent Care') ? translate('Video Visit') : provider_sub_type_name || own[0]?.name || translate('Facility'),
    }
    Orvia.rootScope.pageTitle = name
    const [place] = facilityLocations(facility, true)
    if (place && facility.has_associated_physicians) {
      newest(doctorsService.practiceLocationsProvidersSearch(place.practice_location_id, { ignore_error: true }))
        .then(({ results }) => { vm.physicians = results }, () => {})
    }
    void complete((is_lab && parent_organization) || id, name, !!is_lab)
    if (params.openBookAppointmentModal === true) reserveIn(facility.alias, name, facility.phone)
  }

  /** What comes beside the record; the profile stands without it. */
  async function complete(connectionId: number | undefined, name: string, isLab = false) {
    const id = record.value?.id ?? vm.details!.id as number | undefined
    if (!id) return
    const own = isFacility ? { practice: [id] } : { physician: [id] }
    const [status, history, settings, features, member] = await newestSide(Promise.all([
      doctorsService.mrcStatus({ ...own, provider_credential_workflow: true }).catch(() => undefined),
      maySeeEncounters ? myHealthService.getMedicalHistory(isFacility ? { practice: id } : { physician: id }).catch(() => undefined) : undefined,
      dynamicSettingsService.memberDynamicSettings().catch(() => undefined),
      dynamicSettingsService.clientFeatures().catch(() => undefined),
      profileService.getProfile().catch(() => undefined),
    ]))
    vm.encounters = history?.medical_history ?? []
    vm.isProtocolEngineEnabled = !!settings?.protocol_engine_enabled && vm.mayChange
    vm.features = { enable_call_to_schedule: features?.general_settings?.enable_call_to_schedule }
    vm.details!.show_tiers_data = member?.client_slug === CLIENT_SLUGS.BROOKHALE_EMPLOYEE
    records.show(
      { id: connectionId!, name, isFacility, isLab, isPreferred: !!record.value?.is_preferred && !!flags.useProviderSearchService, isToRenew: !!record.value?.needs_reauthorization },
      (isFacility ? status?.practices : status?.physicians)?.[id],
      { startsNow: parsed(params.isOpenMrcModal) === true, asksForCredentials: params.avoidPromptLogin !== true })
  }

  const tags = computed(() => {
    const { benefit_tier, is_preferred, network_type } = record.value ?? {}
    const network = doctorFactory.getNetworkType(network_type)
    return [
      ...network ? [{ text: network, class: network_type === 'IN' ? 'chip--good' : '' }] : [],
      ...is_preferred && THEME_CONSTANTS.APP_PORTAL !== THEME_NAME.BROOKHALE ? [{ text: translate('Preferred') }] : [],
      ...benefit_tier ? [{ text: `${translate('Tier')} ${benefit_tier === TIERS.two ? 2 : 1}` }] : [],
    ]
  })

  const places = computed((): ProviderCardDetails[] => {
    const { facility } = profile.data ?? {}
    if (!facility) return []
    const { isEmergencyCare, isUrgentCare } = vm.details!
    return facilityLocations(facility, !!isUrgentCare || !!isEmergencyCare).map((place) => ({
      id: place.practice_location_id, name: place.name ?? facility.name, desg: vm.details!.desg, alias: facility.alias,
      is_telehealth: facility.name.includes('Telehealth'), favorite: vm.favorite, address: place,
      distance: typeof place.miles === 'number' ? roundOffDistance(place.miles) : undefined, locationText: params.locationText as string,
      phone: place.phone ?? facility.phone, operationTime: operationHours(place.scheduling_time),
      isUrgentCare, isEmergencyCare, isBookableOnline: (params.isBookableOnline === true || !!isUrgentCare) && mayChange('scheduling'),
      bookingUrl: facility.booking_url, providerService: flags.useProviderSearchService && isUrgentCare ? providerSearchService : undefined,
      canBookUrgentCareAppointment: vm.canBookUrgentCare, parkingInfo: place.extra_data?.parking_info,
      openParkingModal() {
        track('Clicked on Parking information')
        commonUtils.genericInfoModal({
          heading: translate('Free Parking Available'), paragraphs: [place.extra_data!.parking_info!],
          crossMixpanelEvent: 'Free Parking Available modal - Clicked on X',
        })
      },
      handleReserveMySpot: (event, url, answer) => { void reserve(event, facility, place, url, answer) },
      vaccineSettings: isForVaccination ? place.vaccine_location_settings : undefined,
    }))
  })

  let isTold = false
  /** Once the next free time is known. */
  function tellOpened(next_available_slot: string) {
    if (isTold || !flags.useProviderSearchService) return
    isTold = true
    mixPanelService.trackEvent('Opened Page', { next_available_slot }, true, ...isFacility
      ? ['Location Profile', 'Location Profile'] as const : ['Care Provider Profile', 'Care Provider Profile'] as const)
  }

  // Booking

  function book(event?: Event, answer?: ProviderSearchResponse) {
    event?.stopPropagation()
    const { npi, speciality } = vm.details!
    const nextAvailableAppointment = answer ? startsIn(answer)[0] ?? '' : vm.details!.nextAvailableAppointment
    modalService.open({
      templateUrl: templateUrls.scheduleAppointmentStepsModal, controller: 'scheduleAppointmentsStepsModalCtrl',
      size: MODAL_SIZE.DEFAULT, windowClass: 'animate-bottom',
      resolve: {
        slotData: {}, userData: commonUtils.decodeParams(params.userData), insurances: parsed(params.insurances),
        mixPanelEvent: back.mixpanelPageName ? '' : 'Providers - Provider Profile - ',
        providerData: {
          id: params.doctorId, npi, useNpi: params.useNpi, nextAvailableAppointment, speciality,
          isAdultVaccine: !!record.value?.specialities?.some(({ name }) => name === ADULT_VACCINE),
        },
      },
    })
  }

  /** `answer` is what the card knows of the free times. */
  async function reserve(
    event: Event, { alias, name, phone }: HybridDetail<FacilityRecord>, { miles }: FacilityPracticeLocation, url?: string,
    answer?: ProviderSearchResponse,
  ) {
    event.stopPropagation()
    track('Clicked Reserve a spot', {
      'Urgent Care Location': name,
      distance_away: distanceAway({ name, distance: miles && roundOffDistance(miles), locationText: params.locationText as string }),
    })
    if (!vm.canBookUrgentCare || !alias) return void openAddress(url)
    const id_ = alias.includes(FACILITY_ALIAS_PREFIX) ? alias : FACILITY_ALIAS_PREFIX + alias
    try {
      const { data } = answer ?? await newest(providerSearchService.getProviders({ id_, client: serviceClient() }))
      const found = data.providers?.results?.[0]
      // Where no spot is free, the booking tells of other places.
      if (found?.bookable?.online || !openAddress(url)) reserveIn(found?.facility_id ?? alias, found?.content ?? name, found?.phone ?? phone)
    } catch {
      tellFailure()
    }
  }
  function tellFailure() {
    vm.error = translateMarkup('An error occurred while fetching data. Please contact us at [[email]].')
  }
  function reserveIn(facilityCode?: string, facilityName?: string, phone?: string) {
    modalService.open({
      templateUrl: templateUrls.scheduleUrgentCareAppointmentModal, controller: 'scheduleUrgentCareAppointmentModalCtrl',
      size: MODAL_SIZE.SIZE_414, windowClass: 'animate-bottom',
      resolve: {
        slotData: {}, userData: commonUtils.decodeParams(params.userData), mixPanelEvent: 'Providers - Find Care Now - ',
        listPageStateParams: back.back === 'find_a_doctor' ? back.params : {},
        practiceLocationData: { facilityName, facilityCode, phone, isTelehealth: facilityName?.includes('Telehealth') },
      },
    })
  }

  // Marks

  async function change(request: () => Promise<{ connected_first_time?: boolean }>, failure: string) {
    vm.error = undefined
    vm.isBusy = true
    try {
      return await newest(request())
    } catch {
      vm.error = translateMarkup(failure)
    } finally {
      vm.isBusy = false
    }
  }

  async function toggleFavorite() {
    const id = record.value?.id
    if (!id || vm.isBusy) return
    const wanted = !vm.favorite
    const answer = await change(
      () => isFacility ? doctorsService.facilityFavoriteToggle(id) : doctorsService.doctorFavoriteToggle(id),
      wanted ? 'An error occurred while marking provider as Favorite. Please contact us at [[email]].'
        : 'An error occurred while marking provider as Unfavorite. Please contact us at [[email]].')
    if (!answer) return
    vm.favorite = vm.details!.favorite = wanted
    track(`${wanted ? 'Favorited' : 'Unfavorited'} ${vm.details!.isUrgentCare ? 'Location' : 'Facility'}`, { providerId: id })
    if (wanted && (flags.mrcABTesting ? await hasSeenProvider() : answer.connected_first_time)) handBack()
  }
  const hasSeenProvider = () => new Promise<boolean>((answered) => commonUtils.genericInfoModal({
    image: OV_CONSTANTS.images.mapAndLocation, heading: translate('Have you seen this healthcare provider?'), hideClose: true,
    paragraphs: [translate('Thank you for saving this provider to your favorites. Have you seen them before?')],
    buttons: [
      { id: 'provider-seen-yes-btn', class: 'orvia-btns__primary', text: translate('Yes, I have'), mixpanel: `${SEEN}Yes`, onClick: () => answered(true) },
      { id: 'provider-seen-no-btn', class: 'orvia-btns__secondary', text: translate('No, I Have Not'), mixpanel: `${SEEN}No`, onClick: () => answered(false) },
    ],
  }))

  async function togglePCP() {
    const id = record.value?.id
    if (!id || vm.isBusy || Orvia.rootScope.isClient) return
    const answer = await change(
      () => doctorsService.doctorPCPToggle(id), 'An error occurred while toggling PCP. Please contact us at [[email]].')
    if (!answer) return
    vm.pcp = vm.details!.isPrimaryCare = !vm.pcp
    if (vm.pcp) mixPanelService.trackEvent('PCP Marked')
    if (vm.pcp && answer.connected_first_time) handBack()
  }

  // Handing the provider to a screen that waits for one

  function handBack() {
    const { id } = record.value!
    const { current, params: own } = router.globals
    if (!waitingFlow.state) return void (records.isOffered && records.getRecords())
    if (isFacility) return
    const target = commonUtils.decodeParams(waitingFlow.previousParams) as BackParams & { careNeedId?: unknown, fromTo?: unknown, memberPharmaceuticalId?: unknown }
    const { careNeedId, fromModal, fromTo, memberPharmaceuticalId } = target
    if (!careNeedId && !fromTo) {
      return void commonUtils.goBackToState(waitingFlow.previousParams, 'doctor_profile', {}, { newDoctorAdded: id })
    }
    const wanted = target.params?.quiz ? target.params : careNeedId ? { careNeedId } : memberPharmaceuticalId ? { memberPharmaceuticalId } : {}
    void commonUtils.goToState(careNeedId ? 'care_need_detail' : target.back!, wanted, current.name, {
      ...plainParams(own), doctorId: id, fromTo, fromModal, doctorName: profile.data?.provider?.user.full_name,
    }, { doctorData: { physician: { id, user: profile.data?.provider?.user } } })
  }

  /** Whoever isn't a favorite becomes one first; a quiz asks for nothing else. */
  function select() {
    const { id, user } = profile.data!.provider!
    if (pick.isForQuiz || !vm.favorite) void toggleFavorite()
    else pick.hand({ id: id!, user })
  }

  // Ways on

  /** The form takes the record along, so that it needn't ask for it again. */
  function edit() {
    const [state, key, id] = isFacility ? ['facility_add_edit', 'facilityData', 'facilityId'] : ['doctor_edit', 'doctorData', 'doctorId']
    const { current, params: own } = router.globals
    commonUtils.emptyHttpCache()
    Object.assign(router.stateRegistry.get(state!)!.data as object, { [key!]: { ...record.value } })
    void commonUtils.goToState(state!, { [id!]: record.value!.id }, current.name, own)
  }
  function remove() {
    removeProvider(services, record.value!.id!, isFacility, params.params)
  }
  function checkCoverage() {
    modalService.open({
      templateUrl: templateUrls.checkCoverageModal, controller: 'CheckCoverageModalCtrl', size: MODAL_SIZE.SIZE_414,
      windowClass: 'animate-bottom',
      resolve: { id: record.value!.id, name: vm.details!.name, isFacility, places: profile.data?.facility?.practice_locations },
    })
  }
  function showWay({ latitude, longitude, ...address }: CardAddress) {
    if (!latitude || !longitude) return
    track('Clicked Address to go to Google Maps')
    void commonUtils.openMapsModal(
      latitude, longitude, undefined, `${translate('Start your drive to')} ${commonUtils.getFullAddress(address)}`, from?.latitude, from?.longitude)
  }
  function openProvider(doctorId: number) {
    const { current, params: own } = router.globals
    void commonUtils.goToState('doctor_profile', { doctorId, locationText: params.locationText }, current.name, own)
  }
  function openDirectory() {
    modalService.open<number>({
      templateUrl: templateUrls.providerDirectoryModal, size: MODAL_SIZE.SIZE_414, windowClass: 'animate-bottom',
      resolve: { physicians: vm.physicians },
    }).result.then(openProvider, () => {})
  }
  async function viewMore() {
    if (vm.details!.isUrgentCare) mixPanelService.trackEvent('Location Profile - Location Profile - Clicked on View more Urgent Care locations')
    const wanted = vm.details!.isUrgentCare ? specialities.urgentCare : specialities.emergencyCare
    const { specialties = [] } = await newest(doctorsService.getSpecialties()) ?? {}
    const found = specialties.find(({ name }) => name === wanted)
    if (!found) return
    const { current, params: own } = router.globals
    void commonUtils.goToState(
      'find_a_doctor', { providerData: commonUtils.encodeParams({ specialities: [found.id], specialityName: wanted }) }, current.name, own)
  }
  async function scheduleVaccination({ id, name, vaccineSettings }: ProviderCardDetails) {
    const open = await newest(vaccinationBooking(services, 'provider_profile', {
      id: id as number, name, showMultipleProvidersSlot: vaccineSettings?.show_multiple_providers_slot,
    }))
    open()
  }

  return reactive({
    ...toRefs(vm), profile, record, tags, places,
    canTogglePCP: computed(() => {
      const { can_toggle_pcp, is_pcp_restricted } = profile.data?.provider ?? {}
      return !!can_toggle_pcp && !is_pcp_restricted && !isPicking && !isVelmont() && mayChange('doctors')
    }),
  })
}
export type DoctorProfileCtrl = ReturnType<typeof DoctorProfileCtrl>
