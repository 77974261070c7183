/*
 * Loads one provider or facility and keeps the state of its profile: the card, the switches for
 * favorite and primary care, booking, and the member's records. `load` fetches the profile, fills
 * `vm.details`, and then starts the parts that write to the card or show the records. The switches
 * change `vm.details` after the server has answered. If another screen waits for a provider,
 * marking one may lead back there with it; otherwise the records are offered. The flag
 * `usesService` selects the second of two searches, which differ in requests, tags, texts and
 * analytics.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { within } from '@/core/timers'
import { titlePage } from '@/core/titlePage'
import { levelBefore, readWayBack, startOfFlow } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import { SEARCH_SECTION } from '@/shared/book_appointment/searchSection'
import { pssClient } from '@/shared/doctor_card/freeTimes'
import type { CardAddress, CardTag, ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'
import { roughly } from '@/shared/filters/location/searchPosition'
import type { ProviderDetailParams } from '@/shared/records/providerRecords'
import { wholeMiles } from '../find_a_doctor/careResult'
import { servicePosition } from '../find_a_doctor/engines'
import type { SearchForm } from '../find_a_doctor/searchForm'
import { handProvider, pickProvider } from '../pickProvider'
import type { MrcStatus } from '../recordConnections'
import { loadFacility, loadProvider, noteOpened, ownId, USUAL_DISTANCE } from './loadProfile'
import type { Profile } from './loadProfile'
import { EVENT, statusIn } from './profileRecords'
import { recordsOfProfile } from './recordsOfProfile'

const { CLIENT_SLUGS, LOCATION_CONSTANTS: { CITY_STATE_ID, HOME_ADDRESS_ID }, templateUrls, THEME_NAME, TIERS, USER_INTERACTIONS } = OV_CONSTANTS
/** Milliseconds to wait for the status of the records. It shows above the switches, and would move them if it came later. */
const PATIENCE = 2_000
const SEEN = `${EVENT}Have you seen this provider MRC gate modal - Clicked `

/** The profile of a provider or, with `facilityId`, of a facility. */
export function DoctorProfileCtrl(services: Services, { params }: ScreenInputs) {
  const {
    $featureFlags, appStorage, commonUtils, doctorFactory, doctorsService, dynamicSettingsService, mixPanelService, modalService,
    profileService, providerSearchService, userInteractionService,
  } = services
  // Null and `undefined` both mean that the profile is of a provider.
  const isFacility = params.facilityId !== undefined && params.facilityId !== null
  const flags = $featureFlags.fetchedFeatureFlags
  const usesService = !!flags.useProviderSearchService
  const back = readWayBack()
  const searched = commonUtils.decodeParams(back.params?.providerData) as SearchForm
  // `waiting` is the flow that `handBack` returns a provider to, while `pick` belongs to the level
  // before and serves `select`.
  const waiting = startOfFlow(back)
  const pick = pickProvider(levelBefore(back))
  const isPicking = !isFacility && pick.isPicking
  const track = (event: string, properties?: Record<string, unknown>) => mixPanelService.trackEvent(EVENT + event, properties)
  const here = whileHere()
  commonUtils.checkShowEmergencyBanner()
  // The names come from the page before if it passed one, or else those of the vaccine locations
  // are used.
  if (usesService) commonUtils.updateMixpanelText(...back.mixpanelPageName ? [back.mixpanelPageName, SEARCH_SECTION] : ['COVID-19 Vaccines', 'Location Profile'])

  // Both coordinates are needed. Without them `from` stays `undefined`, and the card names home as
  // the start of its distances.
  const from = params.searchPositionLatitude && params.searchPositionLongitude
    ? roughly({ latitude: Number(params.searchPositionLatitude), longitude: Number(params.searchPositionLongitude) }) : undefined
  // The permissions may not be there yet. The empty object then makes `maySeeEncounters` falsy
  // instead of throwing.
  const { claims, encounter, healthTimeline } = Orvia.rootScope.kinfoldSectionPermissions ?? {}

  // `load` is handed over while this object is still being built. What it uses before its first
  // `await` must therefore be defined above or be a hoisted function, and it may touch `vm` only
  // after that `await`. Arrow functions further down, such as `statusOf`, aren't initialized yet
  // at this point.
  const vm = reactive({
    isFacility, isPicking, usesService, from,
    records: recordsOfProfile(services, !!waiting),
    recordsStatus: undefined as Loading<void> | undefined,
    maySeeEncounters: healthTimeline?.read && (claims?.read || encounter?.read),
    title: commonUtils.getTranslatedTitle(isFacility ? 'facility_profile' : 'doctor_profile'),
    mayChange: mayChange('doctors'),
    profile: loading(load),
    record: computed((): Profile['record'] | undefined => vm.profile.data?.record),
    details: undefined as ProviderCardDetails | undefined,
    tags: computed(tagsOf),
    // The switches show a change while it is being sent.
    favorite: computed((): boolean => !!vm.details?.favorite !== vm.marking.isSending),
    pcp: computed((): boolean => !!vm.details?.isPrimaryCare !== vm.markingPCP.isSending),
    marking: sending((): Markup => translateMarkup(vm.details!.favorite
      ? usesService ? 'An error occurred while marking provider as Unfavorite. Please contact us at [[email]].'
        : 'An error occurred while marking doctor as Unfavorite. Please contact us at [[email]].'
      : usesService ? 'An error occurred while marking provider as Favorite. Please contact us at [[email]].'
        : 'An error occurred while marking doctor as Favorite. Please contact us at [[email]].')),
    markingPCP: sending(() => translateMarkup('An error occurred while toggling PCP. Please contact us at [[email]].')),
    booking: sending(
      () => translateMarkup('An error occurred while fetching data. Please contact us at [[email]].'), { mayRepeat: true, isElsewhere: true }),
    canFavorite: computed((): boolean => !!vm.record?.id && !vm.record.hide_favorite_section && (usesService || !isPicking)),
    canTogglePCP: computed((): boolean => {
      // A facility has no `provider`, and neither has a profile that is still loading. Both give
      // the empty object, so the switch stays off.
      const { can_toggle_pcp, hide_favorite_section, is_pcp_restricted } = vm.profile.data?.provider ?? {}
      return !!can_toggle_pcp && !is_pcp_restricted && !isPicking && (usesService ? !isVelmont() : !hide_favorite_section)
    }),
    features: {} as { enable_call_to_schedule?: boolean },
    isProtocolEngineEnabled: false,
    toggleFavorite, togglePCP, select, edit, remove, checkCoverage, showWay, tellCall, tellOpened,
    goBack: !usesService ? () => leadBack('doctors_list') : isFacility ? leaveFacility : undefined,
  })

  // Passed as a function because the name is `undefined` until the profile has loaded.
  titlePage(() => vm.profile.data?.provider?.user.full_name ?? vm.profile.data?.facility?.name)

  // The record

  async function load(): Promise<Profile> {
    // For searches near home, send no position: the platform knows it.
    const { latitude, longitude } = (searched.locationSelect?.id !== HOME_ADDRESS_ID && from) || {}
    // Flags that aren't set become `undefined` instead of false. Spreading `false` adds no keys,
    // so with the second search the two record options are absent.
    const query: ProviderDetailParams = {
      provider_credential_workflow: true, latitude, longitude,
      ...!usesService && { include_mrc_info: false, mrc_flow: params.mrcFlow === true || undefined },
      covid_testing_location: params.covidOnly === true || undefined, covid_vaccine_location: searched.covid_vaccine_location,
      hospital_location_only: searched.hospital_location_only, state: searched.state_code,
    }
    // A missing distance becomes `NaN`, which is falsy: a facility then gets the usual distance,
    // and a provider gets no position. A parameter of '25' gives 25 for both.
    const distance = Number(params.searchPositionDistance) || (isFacility ? USUAL_DISTANCE : undefined)
    const position = distance ? servicePosition(from, distance) : undefined
    // With the first search, the route may already tell the id. The status of the records can then
    // be requested alongside the profile instead of after it.
    const known = usesService ? undefined : ownId(params, isFacility)
    const early = known === undefined ? undefined : askStatus(known)
    // If the profile fails to load, nobody awaits this request. The empty handler keeps its
    // failure from being reported as unhandled; `early` itself still rejects for those who await
    // it later.
    early?.catch(() => {})
    const found = await here((isFacility ? loadFacility : loadProvider)(services, params, query, position))
    const { favorite, id, is_preferred, miles, practice_locations, rating_data } = found.record
    // The early answer counts only if it was asked for the id that was loaded. If 7 was known and
    // the record has 7, it is reused; if the record has 9, a new request goes out.
    const status = usesService || !id ? undefined : isSameId(known, id) ? early : askStatus(id)
    // Only the waiting matters here, so the result and a failure are dropped. `showRecords` gets
    // the same promise and deals with both.
    await here(within(PATIENCE, status?.catch(() => {})))
    // Without a position, distances start at the member's home.
    const texts: Record<number, string> = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()].LOCATION_TEXTS
    // For a provider in the second search, the first location's miles come first: with 3 there and
    // 5 on the record, 3 is used. Otherwise the record's 5 wins, and the location is the fallback.
    // The card is spread last, so its own fields replace those above.
    vm.details = {
      isProfileView: true, isFacility, favorite, logo: is_preferred, ratingData: rating_data,
      // For providers, the second search only has the distances of their locations.
      distance: wholeMiles((usesService && !isFacility ? practice_locations?.[0]?.miles : miles) ?? miles ?? practice_locations?.[0]?.miles),
      locationText: from ? params.locationText as string | null ?? texts[CITY_STATE_ID] : texts[HOME_ADDRESS_ID], ...found.card,
    }
    // These steps, and `complete` below, need `vm.details`, so they come after it has been filled.
    if (usesService) {
      nameForAnalytics(found)
      bookFromNextDay(found)
    }
    void complete()
    showRecords(found, status)
    if (isFacility) return found
    if (params.openBookAppointmentModal === true && mayChange('scheduling')) {
      // `book` must exist on the profile whenever the route asks for the booking to open at once.
      found.book!()
      void noteOpened()
    } else if (!usesService && !appStorage.get('is_guest_session', false)) {
      void userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_DOCTORS_PROFILE_EXPLAINER_MODAL, {
        templateUrl: templateUrls.simpleListExplainerModal, controller: 'DoctorsProfileExplainerModalCtrl',
      })
    }
    return found
  }

  /** Urgent and primary care have page names of their own in analytics. */
  function nameForAnalytics({ card, provider }: Profile) {
    if (card.isUrgentCare) commonUtils.updateMixpanelText('Find Care', 'Urgent Care - Search Results or Location Profile')
    else if (provider?.is_primary_care && !back.mixpanelPageName) {
      // A page name passed by the page before was set at the start and is kept.
      commonUtils.updateMixpanelText('Providers - Primary Care', 'Care Provider Profile')
    }
  }

  /** Opens the booking at the next free day. Loads that day first if the card hasn't. */
  function bookFromNextDay({ card: { bookAppointmentClick, npi } }: Profile) {
    // Without an `npi` the day can't be looked up, so the card keeps its own handler.
    if (!npi) return
    // Replaces the handler in `vm.details` only. The card's own one was taken out above and runs
    // with the answer, whether the card passed it in or it was loaded here.
    vm.details!.bookAppointmentClick = (answer) => {
      void vm.booking.send(async () => answer ?? providerSearchService.getProviders({ id_: npi, client: pssClient() }), bookAppointmentClick)
    }
  }

  /** Loads details that the card can do without, so failures are ignored. */
  async function complete() {
    const [settings, features, member] = await here(Promise.all([
      dynamicSettingsService.memberDynamicSettings().catch(() => undefined), dynamicSettingsService.clientFeatures(),
      profileService.getProfile().catch(() => undefined),
    ]))
    // Needs both the client's setting and the member's right to change providers. If the settings
    // failed to load, it is off.
    vm.isProtocolEngineEnabled = !!settings?.protocol_engine_enabled && vm.mayChange
    vm.features = { enable_call_to_schedule: features.general_settings?.enable_call_to_schedule }
    vm.details!.show_tiers_data = member?.client_slug === CLIENT_SLUGS.BROOKHALE_EMPLOYEE
  }

  function showRecords(found: Profile, asked?: Promise<MrcStatus | undefined>) {
    const { card: { name }, facility, provider, record } = found
    const { id, is_preferred } = record
    // Without an id, only the search knows the provider, so there are no records to show.
    if (!id) return
    // The parameter may be the boolean or, from an address, the text 'true'.
    const startsNow = String(params.isOpenMrcModal) === 'true'
    vm.recordsStatus = loading(async () => {
      // The first run takes over the request that `load` has made, if there was one. Later runs
      // find `asked` empty and go through `statusOf`.
      const answer = asked ?? statusOf(id, record)
      // A retry after a failure needs a new request.
      asked = undefined
      const status = await here(answer)
      // Awaited, so that the records start by themselves only after the opening has been noted.
      if (startsNow) await here(noteOpened())
      // For a lab this id may be the parent organisation's, though the status was asked for the
      // lab's own id.
      vm.records.show({
        id: connectedId(found)!, name: provider?.user.full_name ?? name, isFacility, isLab: !!facility?.is_lab,
        isPreferred: !!is_preferred && usesService,
      }, status, { startsNow, asksForCredentials: params.avoidPromptLogin !== true })
    })
  }

  /** With the second search, the provider's record includes the status of the member's records. */
  const statusOf = async (id: number, record: Profile['record']) => usesService ? statusIn(record) : askStatus(id)
  async function askStatus(id: number): Promise<MrcStatus | undefined> {
    // The id goes under the key of its kind, and the answer is read from the matching map by the
    // same id. An id that isn't in it gives `undefined`.
    const own = isFacility ? { practice: [id] } : { physician: [id] }
    const { physicians, practices } = await doctorsService.mrcStatus({ ...own, provider_credential_workflow: true })
    return (isFacility ? practices : physicians)[id]
  }

  /** Labs are connected through their parent organisation. */
  const connectedId = ({ facility, record }: Profile) => (facility?.is_lab && facility.parent_organization) || record.id

  function tagsOf(): CardTag[] {
    // Until the record has loaded, the fields are `undefined` and no tags appear.
    const { benefit_tier, is_preferred, network_type } = vm.record ?? {}
    const preferred = is_preferred && THEME_CONSTANTS.APP_PORTAL !== THEME_NAME.BROOKHALE ? [{ text: translate('Preferred') }] : []
    // With the second search, the card itself shows network and tier.
    if (usesService) return isFacility ? preferred : []
    // A code without a text gives `undefined`, and the tag is left out. Likewise, a tier that
    // isn't among `TIERS` gets no tag.
    const network = doctorFactory.getNetworkType(network_type)
    return [
      ...network ? [{ text: network, class: network_type === 'IN' ? 'chip--good' : '' }] : [], ...preferred,
      ...Object.values(TIERS).filter((tier) => tier === benefit_tier).map((tier) => ({ text: `${translate('Tier')} ${tier}` })),
    ]
  }

  /** Tracks the opened profile, once the next free time is known. */
  function tellOpened(next_available_slot: string) {
    if (!usesService) return
    mixPanelService.trackEvent('Opened Page', { next_available_slot }, true, ...isFacility
      ? ['Location Profile', 'Location Profile'] as const : ['Care Provider Profile', 'Care Provider Profile'] as const)
  }

  /**
   * Marks or unmarks the favorite, then calls `handOver`. Without `handOver`, a new favorite
   * may go to the screen that waits for a provider, or the app offers to get their records.
   */
  function toggleFavorite(handOver?: () => void) {
    const id = vm.record?.id
    if (!id) return
    // Fixed at the click, so a repeated request asks for the same state and doesn't toggle it
    // back.
    const isWanted = !vm.details!.favorite
    const mark = () => doctorsService.mark(id, 'favorite', isWanted, isFacility)
    void vm.marking.send(mark, async ({ connected_first_time }) => {
      // Changes with the answer, not before. When marking, `favorite` reads true during sending
      // (false !== true) and stays true afterwards (true !== false). After a failure the stored
      // false shows again.
      vm.details!.favorite = isWanted
      tellMarked(isWanted)
      // `handOver` goes first, so a provider chosen through `select` isn't also handed back. In
      // the A/B test the member's own answer decides, otherwise whether this is the first
      // connection. Removing a favorite leads nowhere.
      if (handOver) handOver()
      else if (isWanted && (flags.mrcABTesting ? await hasSeenProvider() : connected_first_time)) handBack()
      // After a lost answer, `connected_first_time` is unknown. Assume it for
      // members who are picking a provider, so that the provider is handed over.
    }, { found: async () => ({ connected_first_time: isPicking, ...await mark() }) })
  }
  function tellMarked(isFavorite: boolean) {
    const { facility } = vm.profile.data!
    // The same choice as in `connectedId` for labs; for others, the id that the route was opened
    // with.
    const providerId = (facility?.is_lab && facility.parent_organization) || params.facilityId || params.doctorId
    const name = isFavorite ? 'Favorited' : 'Unfavorited'
    if (!usesService) track(`${name} Facility`, { providerId })
    else if (vm.details!.isUrgentCare) track(`${name} Location`, { providerId })
    else if (isFavorite) track('Favorited Facility')
    else mixPanelService.trackEvent('Provider Removed Favorite')
  }
  // Settles when one of the two buttons is clicked. The dialog hides its close button, and the
  // promise has no other way to resolve.
  const hasSeenProvider = () => new Promise<boolean>((answered) => commonUtils.genericInfoModal({
    image: OV_CONSTANTS.images.mapAndLocation, heading: translate('Have you seen this healthcare provider?'), hideClose: true,
    paragraphs: [translate('Thank you for saving this provider to your favorites. Have you seen them before?')],
    buttons: [
      { id: 'provider-seen-yes-btn', class: 'orvia-btns__primary', text: translate('Yes, I have'), mixpanel: `${SEEN}Yes`, onClick: () => answered(true) },
      { id: 'provider-seen-no-btn', class: 'orvia-btns__secondary', text: translate('No, I Have Not'), mixpanel: `${SEEN}No`, onClick: () => answered(false) },
    ],
  }))

  function togglePCP() {
    const id = vm.record?.id
    if (!id || Orvia.rootScope.isClient) return
    const isWanted = !vm.details!.isPrimaryCare
    const mark = () => doctorsService.mark(id, 'pcp', isWanted)
    // Works as in `toggleFavorite`, but without the question and without a hand-over of its own.
    void vm.markingPCP.send(mark, ({ connected_first_time }) => {
      vm.details!.isPrimaryCare = isWanted
      if (isWanted) mixPanelService.trackEvent('PCP Marked')
      if (isWanted && connected_first_time) handBack()
    }, { found: mark })
  }

  // If a screen waits for the provider, leads back to it. Otherwise offers the records.
  function handBack() {
    if (!waiting) return vm.records.begin()
    const { id, user } = vm.profile.data!.provider ?? {}
    // A facility profile has no provider, so nothing is handed over there.
    if (id && user) handProvider({ id, user }, waiting)
  }

  /** First makes the provider a favorite. */
  function select() {
    // Needs a loaded provider, so it must not be offered on a facility profile or before loading
    // has ended.
    const { id, user } = vm.profile.data!.provider!
    const handOver = () => pick.hand({ id: id!, user })
    // A favorite is handed over directly. Calling `toggleFavorite` for it would remove the mark.
    if (vm.details!.favorite) handOver()
    else toggleFavorite(handOver)
  }

  // Links and buttons

  function leaveFacility() {
    if (!isVelmont()) track(vm.details?.isUrgentCare ? 'Details - Clicked Back' : 'Clicked Back')
    void leadBack('rezirire_search')
  }

  function edit() {
    // Emptied before the form opens, so that the form isn't filled from answers cached earlier.
    commonUtils.emptyHttpCache()
    void openPage(isFacility ? 'facility_add_edit' : 'doctor_edit', { [isFacility ? 'facilityId' : 'doctorId']: vm.record!.id }, { replace: true })
  }
  // The dialog's result rejects when it is dismissed; the empty handler then leaves the member on
  // the profile. After a deletion, the list takes the place of this page, which would have nothing
  // left to show.
  function remove() {
    modalService.open({
      templateUrl: templateUrls.deleteDoctorModal, controller: 'deleteDoctorModalCtrl', resolve: { providerId: vm.record!.id!, isFacility },
    }).result.then(() => leadBack('doctors_list', {}, { replace: true }), () => {})
  }
  function checkCoverage() {
    // `places` is `undefined` for a provider, as only a facility brings its locations.
    modalService.open({
      templateUrl: templateUrls.checkCoverageModal, controller: 'CheckCoverageModalCtrl',
      resolve: { id: vm.record!.id!, name: vm.details!.name, isFacility, places: vm.profile.data?.facility?.practice_locations },
    })
  }
  function showWay({ latitude, longitude, ...address }: CardAddress) {
    if (!latitude || !longitude) return
    // The event for primary care has no prefix, so it bypasses `track`, which would add `EVENT`.
    if (isForPrimaryCare()) mixPanelService.trackEvent('Clicked Address')
    // Facility cards track this click themselves.
    else if (usesService && (!isFacility || back.back === 'doctors_list')) track('Clicked Address to go to Google Maps')
    // With the first search, directions start at the member's position, not at the searched place.
    const start = usesService ? from : undefined
    // If `start` is `undefined`, both start coordinates are too.
    void commonUtils.openMapsModal(
      latitude, longitude, undefined, `${translate('Start your drive to')} ${commonUtils.getFullAddress(address)}`, start?.latitude, start?.longitude)
  }

  /** With the second search, events of primary-care providers have no prefix. */
  const isForPrimaryCare = () => usesService && !!vm.profile.data?.provider?.is_primary_care
  function tellCall() {
    // The page name goes along only with the second search; the prefix is dropped just for primary
    // care.
    mixPanelService.trackEvent(
      `${isForPrimaryCare() ? '' : EVENT}Clicked Phone Number`, {}, false, undefined, usesService ? 'Care Provider Profile' : undefined)
  }

  return vm
}
export type DoctorProfileCtrl = ReturnType<typeof DoctorProfileCtrl>

declare module '@/core/wayBack' {
  interface BackParams {
    /** The location that the page before showed. */
    physician_practice_location_id?: number
    practice_location_latitude?: number
    practice_location_longitude?: number
    /** Where the provider was found, for analytics. */
    mixpanelPageName?: string
  }
}
