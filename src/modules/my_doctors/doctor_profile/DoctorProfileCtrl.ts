import { computed, reactive, toRefs } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import type { ClientFeatures } from '@/core/settings/records'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { levelBefore, readWayBack, startOfFlow } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import type { ProviderSearchResponse } from '@/modules/find_care/provider_search/records'
import type { BookingUserData } from '@/modules/find_care/scheduling/bookingWizard'
import { getTiersData } from '@/shared/commonUtils/care/getTiersData'
import { roundOffDistance } from '@/shared/commonUtils/text/roundOffDistance'
import { distanceAway } from '@/shared/doctor_card/callToBook'
import { startsIn } from '@/shared/doctor_card/freeTimes'
import type { CardAddress, ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'
import { serviceClient, servicePosition } from '../find_a_doctor/engines'
import type { SearchForm } from '../find_a_doctor/searchForm'
import { handProvider, pickProvider } from '../pickProvider'
import type { FacilityPracticeLocation, FacilityRecord, HybridDetail, NearbyProvider, ProviderDetailParams, ProviderRecord } from '../providerRecords'
import { vaccinationBooking } from '../vaccinationBooking'
import { careOf, facilityLocations, nearbyProviders, operationHours, providerLocations, providerName } from './profileRecords'
import { recordsOfProfile } from './recordsOfProfile'

const { CLIENT_SLUGS, FACILITY_ALIAS_PREFIX, specialities, templateUrls, THEME_NAME, TIERS, USER_INTERACTIONS } = OV_CONSTANTS
const EVENT = 'Providers - Care Provider Profile - '
const SEEN = `${EVENT}Have you seen this provider MRC gate modal - Clicked `
const MOST_NEARBY = 100
const isForAdultVaccines = ({ specialities }: HybridDetail<ProviderRecord> | HybridDetail<FacilityRecord>) =>
  !!specialities?.some(({ name }) => name === 'COVID-FLU')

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
  const back = readWayBack()
  const searched = commonUtils.decodeParams(back.params?.providerData) as SearchForm
  const pick = pickProvider(levelBefore(back))
  const waiting = startOfFlow(back)
  // Nobody waits for a facility.
  const isPicking = !isFacility && pick.isPicking
  const isForVaccination = isVelmont() && params.isCovidVaccineFlow === true
  const track = (event: string, properties?: Record<string, unknown>) => mixPanelService.trackEvent(EVENT + event, properties)
  commonUtils.checkShowEmergencyBanner()
  const here = whileHere()
  const newestVaccination = latest()
  const usesService = !!flags.useProviderSearchService

  const from = params.searchPositionLatitude && params.searchPositionLongitude
    ? { latitude: Number(params.searchPositionLatitude), longitude: Number(params.searchPositionLongitude) } : undefined
  const records = recordsOfProfile(services, !!waiting)
  const { claims, encounter, healthTimeline } = Orvia.rootScope.kinfoldSectionPermissions ?? {}
  const maySeeEncounters = healthTimeline?.read && (claims?.read || encounter?.read)

  const vm = reactive({
    isFacility, isPicking, isForVaccination, records, usesService,
    title: commonUtils.getTranslatedTitle(isFacility ? 'facility_profile' : 'doctor_profile'),
    mayChange: mayChange('doctors'),
    details: undefined as ProviderCardDetails | undefined,
    /** What the member wants shows until the platform has said no. */
    favorite: computed((): boolean => !!vm.details?.favorite !== vm.marking.isSending),
    pcp: computed((): boolean => !!vm.details?.isPrimaryCare !== vm.markingPCP.isSending),
    marking: sending((): Markup => translateMarkup(vm.details!.favorite
      ? usesService ? 'An error occurred while marking provider as Unfavorite. Please contact us at [[email]].'
        : 'An error occurred while marking doctor as Unfavorite. Please contact us at [[email]].'
      : usesService ? 'An error occurred while marking provider as Favorite. Please contact us at [[email]].'
        : 'An error occurred while marking doctor as Favorite. Please contact us at [[email]].')),
    markingPCP: sending(() => translateMarkup('An error occurred while toggling PCP. Please contact us at [[email]].')),
    reserving: sending(() => translateMarkup('An error occurred while fetching data. Please contact us at [[email]].'), { mayRepeat: true }),
    physicians: [] as NearbyProvider[],
    encounters: [] as Awaited<ReturnType<typeof myHealthService.getMedicalHistory>>['medical_history'],
    features: {} as { enable_call_to_schedule?: boolean },
    isProtocolEngineEnabled: false,
    canBookUrgentCare: true,
    toggleFavorite, togglePCP, select, edit, remove, checkCoverage, showWay, openProvider, openDirectory, viewMore, scheduleVaccination,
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
      const [facility, settings, features] = await here(Promise.all([
        flags.providerSearchServiceDetails && isAlias
          ? doctorsService.facilityDetailPssHybrid(id, asked, serviceClient(), position ?? { distance: 50, lat: 0, lon: 0 })
          : doctorsService.facilityDetail(id.replace(FACILITY_ALIAS_PREFIX, ''), asked),
        dynamicSettingsService.memberDynamicSettings().catch(() => undefined), dynamicSettingsService.clientFeatures(),
      ]))
      vm.canBookUrgentCare = !settings?.urgent_care_appointment_booking_disabled
      showFacility(facility, isForVaccination ? undefined : features.care_provider_settings)
      return { facility }
    }
    const asked = {
      ...query, is_npi: params.useNpi === true || undefined,
      physician_practice_location_id: back.physician_practice_location_id,
    }
    const provider = await here(flags.providerSearchServiceDetails && params.useNpi
      ? doctorsService.doctorProfilePssHybrid(params.doctorId as number, asked, serviceClient(), position)
      : doctorsService.doctorProfile(params.doctorId as number, asked))
    showProvider(provider)
    return { provider }
  })
  const record = computed(() => profile.data?.provider ?? profile.data?.facility)

  const common = ({ benefit_tier, favorite, is_preferred, miles, rating_data }: HybridDetail<ProviderRecord> | HybridDetail<FacilityRecord>) => ({
    isProfileView: true, isFacility, favorite, logo: is_preferred, ratingData: rating_data, benefit_tier: benefit_tier as 1 | 2 | undefined,
    distance: typeof miles === 'number' ? roundOffDistance(miles) : undefined, locationText: params.locationText as string | undefined,
  })

  function showProvider(provider: HybridDetail<ProviderRecord>) {
    const { can_book_appointment, id, next_available_appointment, npi, pcp, user } = provider
    const own = provider.specialities ?? []
    vm.details = {
      ...common(provider), id, npi, user, name: providerName(user), desg: own.map(({ name }) => name).join(', '),
      speciality: [...own].sort((a, b) => a.id - b.id)[0]?.name ?? '', profileImage: user.profile_pic,
      phone: user.phone, providerPhone: user.phone, isPrimaryCare: !!pcp, practiceLocations: providerLocations(provider),
      network_type: getTiersData(provider).network_type, bookable: provider.providers?.results?.[0]?.bookable,
      canBookAppointment: !searched.self_pay && !!can_book_appointment && mayChange('scheduling'),
      nextAvailableAppointment: next_available_appointment, bookAppointmentClick: book,
      providerService: usesService && (provider.is_primary_care || isForAdultVaccines(provider)) ? providerSearchService : undefined,
    }
    Orvia.rootScope.pageTitle = user.full_name
    void complete(id, vm.details.name)
    if (params.openBookAppointmentModal === true) book()
    else if (!appStorage.get('is_guest_session', false)) {
      void userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_DOCTORS_PROFILE_EXPLAINER_MODAL, {
        templateUrl: templateUrls.simpleListExplainerModal, controller: 'DoctorsProfileExplainerModalCtrl',
      })
    }
  }

  function showFacility(facility: HybridDetail<FacilityRecord>, offeredCare: ClientFeatures['care_provider_settings']) {
    const { id, is_lab, name, parent_organization, provider_sub_type_name, specialities } = facility
    vm.details = {
      ...common(facility), id, name, profileImage: facility.icon_url, ...careOf(facility, offeredCare),
      desg: name.includes('Telehealth Urgent Care') ? translate('Video Visit') : provider_sub_type_name || specialities?.[0]?.name || translate('Facility'),
    }
    Orvia.rootScope.pageTitle = name
    if (id && facility.has_associated_physicians) {
      here(doctorsService.doctorSearch({ practice: id, page_size: MOST_NEARBY, mrc_flow: params.mrcFlow === true || undefined, ...from }))
        .then(({ results }) => { vm.physicians = nearbyProviders(results) }, () => {})
    }
    void complete((is_lab && parent_organization) || id, name, !!is_lab)
    if (params.openBookAppointmentModal === true) reserveIn(facility.alias!, name, facility.phone)
  }

  /** What comes beside the record; the profile stands without it. */
  async function complete(connectionId: number | undefined, name: string, isLab = false) {
    const id = record.value?.id ?? vm.details!.id as number | undefined
    if (!id) return
    const own = isFacility ? { practice: [id] } : { physician: [id] }
    const [status, history, settings, features, member] = await here(Promise.all([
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
      { id: connectionId!, name, isFacility, isLab, isPreferred: !!record.value?.is_preferred && usesService, isToRenew: !!record.value?.needs_reauthorization },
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
      is_telehealth: facility.name.includes('Telehealth'), favorite: vm.details!.favorite, address: place,
      distance: typeof place.miles === 'number' ? roundOffDistance(place.miles) : undefined, locationText: params.locationText as string,
      phone: place.phone ?? facility.phone, operationTime: operationHours(place.scheduling_time),
      isUrgentCare, isEmergencyCare, isBookableOnline: (params.isBookableOnline === true || !!isUrgentCare) && mayChange('scheduling'),
      bookingUrl: facility.booking_url, providerService: usesService && (isUrgentCare || isForAdultVaccines(facility)) ? providerSearchService : undefined,
      canBookUrgentCareAppointment: vm.canBookUrgentCare, parkingInfo: place.extra_data?.parking_info,
      openParkingModal() {
        track('Clicked on Parking information')
        commonUtils.genericInfoModal({
          heading: translate('Free Parking Available'), paragraphs: [place.extra_data!.parking_info!],
          crossMixpanelEvent: 'Free Parking Available modal - Clicked on X',
        })
      },
      handleReserveMySpot: (event, url, answer) => reserve(event, facility, place, url, answer),
      vaccineSettings: isForVaccination ? place.vaccine_location_settings : undefined,
    }))
  })

  let isTold = false
  /** Once the next free time is known. */
  function tellOpened(next_available_slot: string) {
    if (isTold || !usesService) return
    isTold = true
    mixPanelService.trackEvent('Opened Page', { next_available_slot }, true, ...isFacility
      ? ['Location Profile', 'Location Profile'] as const : ['Care Provider Profile', 'Care Provider Profile'] as const)
  }

  // Booking

  function book(event?: Event, answer?: ProviderSearchResponse) {
    event?.stopPropagation()
    const { npi } = vm.details!
    const nextAvailableAppointment = answer ? startsIn(answer)[0] ?? '' : vm.details!.nextAvailableAppointment
    modalService.open({
      templateUrl: templateUrls.scheduleAppointmentStepsModal, controller: 'scheduleAppointmentsStepsModalCtrl',
      resolve: {
        userData: commonUtils.decodeParams(params.userData) as BookingUserData,
        mixPanelEvent: back.mixpanelPageName ? '' : 'Providers - Provider Profile - ',
        providerData: {
          id: params.doctorId as number, npi: [npi ?? []].flat()[0], useNpi: params.useNpi as boolean, nextAvailableAppointment,
          isAdultVaccine: !!record.value && isForAdultVaccines(record.value),
        },
      },
    })
  }

  /** `answer` is what the card knows of the free times. */
  function reserve(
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
    void vm.reserving.send(async () => answer ?? providerSearchService.getProviders({ id_, client: serviceClient() }), ({ data }) => {
      const found = data.providers?.results?.[0]
      // Where no spot is free, the booking tells of other places.
      if (found?.bookable?.online || !openAddress(url)) reserveIn(found?.facility_id ?? alias, found?.content ?? name, found?.phone ?? phone)
    })
  }
  function reserveIn(facilityCode: string, facilityName: string, phone?: string) {
    modalService.open({
      templateUrl: templateUrls.scheduleUrgentCareAppointmentModal, controller: 'scheduleUrgentCareAppointmentModalCtrl',
      resolve: {
        userData: commonUtils.decodeParams(params.userData) as BookingUserData, mixPanelEvent: 'Providers - Find Care Now - ',
        listPageStateParams: back.back === 'find_a_doctor' ? back.params : {},
        practiceLocationData: { facilityName, facilityCode, phone, isTelehealth: facilityName.includes('Telehealth') },
      },
    })
  }

  // Marks

  function toggleFavorite() {
    const id = record.value?.id
    if (!id) return
    const isWanted = !vm.details!.favorite
    const mark = () => doctorsService.mark(id, 'favorite', isWanted, isFacility)
    void vm.marking.send(mark, async ({ connected_first_time }) => {
      vm.details!.favorite = isWanted
      track(`${isWanted ? 'Favorited' : 'Unfavorited'} ${vm.details!.isUrgentCare ? 'Location' : 'Facility'}`, { providerId: id })
      if (isWanted && (flags.mrcABTesting ? await hasSeenProvider() : connected_first_time)) handBack()
      // Whether it was the first time is lost with the answer. Whoever is picking gets the provider all the same.
    }, { found: async () => ({ connected_first_time: isPicking, ...await mark() }) })
  }
  const hasSeenProvider = () => new Promise<boolean>((answered) => commonUtils.genericInfoModal({
    image: OV_CONSTANTS.images.mapAndLocation, heading: translate('Have you seen this healthcare provider?'), hideClose: true,
    paragraphs: [translate('Thank you for saving this provider to your favorites. Have you seen them before?')],
    buttons: [
      { id: 'provider-seen-yes-btn', class: 'orvia-btns__primary', text: translate('Yes, I have'), mixpanel: `${SEEN}Yes`, onClick: () => answered(true) },
      { id: 'provider-seen-no-btn', class: 'orvia-btns__secondary', text: translate('No, I Have Not'), mixpanel: `${SEEN}No`, onClick: () => answered(false) },
    ],
  }))

  function togglePCP() {
    const id = record.value?.id
    if (!id || Orvia.rootScope.isClient) return
    const isWanted = !vm.details!.isPrimaryCare
    const mark = () => doctorsService.mark(id, 'pcp', isWanted)
    void vm.markingPCP.send(mark, ({ connected_first_time }) => {
      vm.details!.isPrimaryCare = isWanted
      if (isWanted) mixPanelService.trackEvent('PCP Marked')
      if (isWanted && connected_first_time) handBack()
    }, { found: mark })
  }

  // Handing the provider to a screen that waits for one

  function handBack() {
    if (!waiting) return void (records.isOffered && records.getRecords())
    const { id, user } = profile.data!.provider ?? {}
    if (id && user) handProvider({ id, user }, waiting)
  }

  /** Whoever isn't a favorite becomes one first; a quiz asks for nothing else. */
  function select() {
    const { id, user } = profile.data!.provider!
    if (pick.isForQuiz || !vm.details!.favorite) toggleFavorite()
    else pick.hand({ id: id!, user })
  }

  // Ways on

  /** The form takes the record along, so that it needn't ask for it again. */
  function edit() {
    const [state, key, id] = isFacility ? ['facility_add_edit', 'facilityData', 'facilityId'] : ['doctor_edit', 'doctorData', 'doctorId']
    commonUtils.emptyHttpCache()
    Object.assign(router.stateRegistry.get(state!)!.data as object, { [key!]: { ...record.value } })
    void openPage(state!, { [id!]: record.value!.id })
  }
  function remove() {
    modalService.open({
      templateUrl: templateUrls.deleteDoctorModal, controller: 'deleteDoctorModalCtrl', resolve: { providerId: record.value!.id!, isFacility },
    }).result.then(() => leadBack('doctors_list'), () => {})
  }
  function checkCoverage() {
    modalService.open({
      templateUrl: templateUrls.checkCoverageModal, controller: 'CheckCoverageModalCtrl',
      resolve: { id: record.value!.id!, name: vm.details!.name, isFacility, places: profile.data?.facility?.practice_locations },
    })
  }
  function showWay({ latitude, longitude, ...address }: CardAddress) {
    if (!latitude || !longitude) return
    track('Clicked Address to go to Google Maps')
    void commonUtils.openMapsModal(
      latitude, longitude, undefined, `${translate('Start your drive to')} ${commonUtils.getFullAddress(address)}`, from?.latitude, from?.longitude)
  }
  function openProvider(doctorId: number) {
    void openPage('doctor_profile', { doctorId, locationText: params.locationText })
  }
  function openDirectory() {
    modalService.open<number>({
      templateUrl: templateUrls.providerDirectoryModal, resolve: { physicians: vm.physicians },
    }).result.then(openProvider, () => {})
  }
  async function viewMore() {
    if (vm.details!.isUrgentCare) mixPanelService.trackEvent('Location Profile - Location Profile - Clicked on View more Urgent Care locations')
    const wanted = vm.details!.isUrgentCare ? specialities.urgentCare : specialities.emergencyCare
    const { specialties = [] } = await here(doctorsService.getSpecialties()) ?? {}
    const found = specialties.find(({ name }) => name === wanted)
    if (!found) return
    void openPage('find_a_doctor', { providerData: commonUtils.encodeParams({ specialities: [found.id], specialityName: wanted }) })
  }
  async function scheduleVaccination({ id, name, vaccineSettings }: ProviderCardDetails) {
    const open = await newestVaccination(vaccinationBooking(services, 'provider_profile', {
      id: id as number, name, showMultipleProvidersSlot: vaccineSettings?.show_multiple_providers_slot,
    }))
    open()
  }

  return reactive({
    ...toRefs(vm), profile, record, tags, places,
    canFavorite: computed(() => !record.value?.hide_favorite_section),
    canTogglePCP: computed(() => {
      const { can_toggle_pcp, hide_favorite_section, is_pcp_restricted } = profile.data?.provider ?? {}
      return !!can_toggle_pcp && !is_pcp_restricted && !isVelmont() && (usesService || !hide_favorite_section)
    }),
  })
}
export type DoctorProfileCtrl = ReturnType<typeof DoctorProfileCtrl>

declare module '@/core/wayBack' {
  interface BackParams {
    /** The location that the caller showed. */
    physician_practice_location_id?: number
    /** Where the provider was found, for analytics. */
    mixpanelPageName?: string
  }
}
