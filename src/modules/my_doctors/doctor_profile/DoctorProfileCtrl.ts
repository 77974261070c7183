import { computed, reactive, toRefs } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { levelBefore, readWayBack, startOfFlow } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import { roundOffDistance } from '@/shared/commonUtils/text/roundOffDistance'
import type { CardAddress, ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'
import type { ProviderDetailParams } from '@/shared/records/providerRecords'
import { servicePosition } from '../find_a_doctor/engines'
import type { SearchForm } from '../find_a_doctor/searchForm'
import { handProvider, pickProvider } from '../pickProvider'
import { facilityProfile } from './facilityProfile'
import { EVENT } from './profileRecords'
import type { AnyRecord, ProfilePage } from './profileRecords'
import { providerProfile } from './providerProfile'
import { recordsOfProfile } from './recordsOfProfile'

const { CLIENT_SLUGS, templateUrls, THEME_NAME, TIERS } = OV_CONSTANTS
const SEEN = `${EVENT}Have you seen this provider MRC gate modal - Clicked `

/** The profile of a provider or, with `facilityId`, of a facility. */
export function DoctorProfileCtrl(services: Services, { params }: ScreenInputs) {
  const {
    $featureFlags, commonUtils, doctorFactory, doctorsService, dynamicSettingsService, mixPanelService, modalService, myHealthService, profileService,
  } = services
  const isFacility = params.facilityId !== undefined && params.facilityId !== null
  const flags = $featureFlags.fetchedFeatureFlags
  const back = readWayBack()
  const searched = commonUtils.decodeParams(back.params?.providerData) as SearchForm
  const pick = pickProvider(levelBefore(back))
  const waiting = startOfFlow(back)
  const track = (event: string, properties?: Record<string, unknown>) => mixPanelService.trackEvent(EVENT + event, properties)
  commonUtils.checkShowEmergencyBanner()
  const here = whileHere()
  const usesService = !!flags.useProviderSearchService

  const from = params.searchPositionLatitude && params.searchPositionLongitude
    ? { latitude: Number(params.searchPositionLatitude), longitude: Number(params.searchPositionLongitude) } : undefined
  const records = recordsOfProfile(services, !!waiting)
  const { claims, encounter, healthTimeline } = Orvia.rootScope.kinfoldSectionPermissions ?? {}
  const maySeeEncounters = healthTimeline?.read && (claims?.read || encounter?.read)

  const page: ProfilePage = { shown: () => ({ details: vm.details, ...profile.data }), show, handBack }
  const facility = isFacility ? facilityProfile(services, { params }, page) : undefined
  const provider = isFacility ? undefined : providerProfile(services, { params }, page)
  // Nobody waits for a facility.
  const isPicking = !isFacility && pick.isPicking

  const vm = reactive({
    facility, provider, isPicking, records, usesService,
    title: commonUtils.getTranslatedTitle(isFacility ? 'facility_profile' : 'doctor_profile'),
    mayChange: mayChange('doctors'),
    details: undefined as ProviderCardDetails | undefined,
    /** What the member wants shows until the platform has said no. */
    favorite: computed((): boolean => !!vm.details?.favorite !== vm.marking.isSending),
    marking: sending((): Markup => translateMarkup(vm.details!.favorite
      ? usesService ? 'An error occurred while marking provider as Unfavorite. Please contact us at [[email]].'
        : 'An error occurred while marking doctor as Unfavorite. Please contact us at [[email]].'
      : usesService ? 'An error occurred while marking provider as Favorite. Please contact us at [[email]].'
        : 'An error occurred while marking doctor as Favorite. Please contact us at [[email]].')),
    encounters: [] as Awaited<ReturnType<typeof myHealthService.getMedicalHistory>>['medical_history'],
    features: {} as { enable_call_to_schedule?: boolean },
    isProtocolEngineEnabled: false,
    toggleFavorite, select, edit, remove, checkCoverage, showWay,
    called: () => track('Clicked Phone Number'),
    tellOpened,
  })

  // The record

  const profile = loading(() => {
    const { latitude, longitude } = from ?? {}
    const query: ProviderDetailParams = {
      provider_credential_workflow: true, include_mrc_info: false, mrc_flow: params.mrcFlow === true || undefined, latitude, longitude,
      covid_testing_location: params.covidOnly === true || undefined, covid_vaccine_location: searched.covid_vaccine_location,
      hospital_location_only: searched.hospital_location_only, state: searched.state_code,
    }
    return (facility ?? provider)!.load(query, servicePosition(from, Number(params.searchPositionDistance) || undefined))
  })
  const record = computed(() => profile.data?.provider ?? profile.data?.facility)

  /** The card shows at once. What comes beside it may fail. */
  async function show(found: AnyRecord, card: ProviderCardDetails, connection: { id?: number, isLab: boolean } = { id: found.id, isLab: false }) {
    const { benefit_tier, favorite, id, is_preferred, miles, needs_reauthorization, rating_data } = found
    vm.details = {
      isProfileView: true, isFacility, favorite, logo: is_preferred, ratingData: rating_data, benefit_tier: benefit_tier as 1 | 2 | undefined,
      distance: typeof miles === 'number' ? roundOffDistance(miles) : undefined, locationText: params.locationText as string | undefined, ...card,
    }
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
      {
        id: connection.id!, name: card.name, isFacility, isLab: connection.isLab, isPreferred: !!is_preferred && usesService,
        isToRenew: !!needs_reauthorization,
      },
      (isFacility ? status?.practices : status?.physicians)?.[id],
      { startsNow: String(params.isOpenMrcModal) === 'true', asksForCredentials: params.avoidPromptLogin !== true })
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

  let isTold = false
  /** Once the next free time is known. */
  function tellOpened(next_available_slot: string) {
    if (isTold || !usesService) return
    isTold = true
    mixPanelService.trackEvent('Opened Page', { next_available_slot }, true, ...isFacility
      ? ['Location Profile', 'Location Profile'] as const : ['Care Provider Profile', 'Care Provider Profile'] as const)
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

  return reactive({
    ...toRefs(vm), profile, record, tags,
    canFavorite: computed(() => !record.value?.hide_favorite_section),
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
