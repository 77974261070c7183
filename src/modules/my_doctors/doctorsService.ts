/*
 * Talks to the platform about the member's providers, facilities and places, and merges its
 * profiles with what the provider search knows. Requests start at `Divurodarez` or, for lists of
 * choices, at the `cacheService`, and many lists pass through `recordsOf` on their way to the
 * caller. Adding, editing, deleting and marking a provider or facility runs inside the inherited
 * `change`, while `doctorSearch` and the two profile reads await the inherited `underWay` before
 * they ask. At the end, the service is registered with Orvia, and its `forget` is handed to
 * `forgetWithMember`.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { everyPage } from '@/core/rest/everyPage'
import { recordsOf } from '@/core/rest/recordsOf'
import { router } from '@/core/router'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import type { PlaceDetail } from '@/modules/gozio/placeDetail'
import { checkForFirstOnboardingToDoCompleted } from '@/modules/onboarding/firstTodo'
import { asListed } from '@/core/texts/contains'
import type { AppointmentSlot, SlotQuery } from '@/shared/records/appointmentSlot'
import type {
  Coverage, DoctorForm, DoctorSearchParams, FacilityForm, FacilityRecord, FilterChoice, HybridDetail, LocationProvider,
  Position, ProviderDetailParams, ProviderFilterChoices, ProviderRecord, ProviderSearchPage, ProviderSuggestions, Speciality,
} from '@/shared/records/providerRecords'
import type { PssClient, PssPosition } from '@/shared/records/providerSearch'
import { facilityDetail, providerDetail } from './hybridDetail'
import { RecordConnections } from './recordConnections'
import type { ProviderId } from './recordConnections'

const { APIUrls: { endpoints }, ONBOARDING_TODOS, SERVICE_CACHE_TIME } = OV_CONSTANTS

/** After "Back" from these pages, a search keeps its cached first page. */
const PROFILES = ['doctor_profile', 'facility_profile']
/**
 * Routes an operation through the check for the onboarding to-do about adding a provider. The
 * generics keep the operation's arguments and result, so a wrapped method is called like a plain
 * one.
 */
const addsProvider = <Args extends unknown[], Result>(name: string, operation: (...args: Args) => Promise<Result>) =>
  checkForFirstOnboardingToDoCompleted(ONBOARDING_TODOS.ADD_PROVIDER.id, operation, name)

/** Several lists in one answer; one that is `null` counts as missing. */
const listsOf = <T>(lists?: Record<string, (T | null)[] | null> | null) => Object.fromEntries(
  Object.entries(lists ?? {}).flatMap(([name, list]) => list ? [[name, recordsOf(list)]] : [])) as Record<string, T[]>

/** `connected_first_time` is set for the first mark: the profile then offers to get the records. */
interface Marked { connected_first_time?: boolean }

export class DoctorsService extends RecordConnections {
  /** The lists that `getSpecialties` loaded last. */
  specialities: Speciality[] | null = null
  popularSpecialties: Speciality[] | null = null

  /**
   * The later arguments become further parts of the path, for example an id and then the
   * `undelete` endpoint.
   */
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** A failure opens no error page: the screen shows it. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()
  /**
   * One `key` selects both the endpoint and the cache time, so a new list needs an entry of the
   * same name in `endpoints` and in `SERVICE_CACHE_TIME`. Without `cache`, `false` is passed on.
   */
  #listed = <T>(
    key: 'doctor_specialities' | 'popular_specialities' | 'provider_sub_types' | 'provider_filters', cache = false, params = {},
  ) => this.services.cacheService.cacheApiCall<T>(endpoints[key], endpoints[key], SERVICE_CACHE_TIME[key], cache, params)

  // Searches

  async doctorSearch(params: DoctorSearchParams) {
    await this.underWay
    // A first page asked for from elsewhere empties the HTTP cache, so the `getCached` below can't
    // return an old answer. Page 2 keeps the cache, and so does page 1 after `doctor_profile`. A
    // call without `page` keeps it too, since `undefined` isn't 1.
    if (params.page === 1 && !PROFILES.includes(Orvia.rootScope.fromState?.name ?? '')) {
      this.services.Divurodarez.emptyHttpCache()
    }
    // `search` comes after the spread, so the text from `asListed` replaces the caller's.
    const page = await this.#part(endpoints.doctor_search_by_text).getCached<ProviderSearchPage | null>({ ...params, search: asListed(params.search) })
    const results = recordsOf(page?.results)
    // `results` must follow the spread to override the raw list, which may be `null`. A platform
    // count of 0 stays 0; if there is no count, the length of this page's list stands in, so 3
    // records give 3.
    return { ...page, results, count: page?.count ?? results.length }
  }
  /** The member's own providers. */
  getAssociatedDoctors = (params: DoctorSearchParams & { content?: string } = {}) =>
    this.doctorSearch({ ...params, physician_data_only: true, show_associated_providers: true })
  /**
   * Walks through the pages of the member's own providers, and drops practices as well as results
   * whose record is missing or has no `user`.
   */
  getOwnPhysicians = async () => (await everyPage((page) => this.getAssociatedDoctors({ page })))
    .flatMap(({ is_practice, result_object }) => is_practice || !result_object?.user ? [] : [result_object])
  /**
   * Returns the bare records instead of the search's results. `Entry` is the caller's promise
   * about the kind of record: nothing checks it at run time, so `params` must narrow the search
   * accordingly.
   */
  findOwn = async <Entry extends ProviderRecord | FacilityRecord>(params: DoctorSearchParams) => {
    const { results } = await this.doctorSearch({ ...params, show_associated_providers: true })
    return recordsOf(results.map(({ result_object }) => result_object as Entry | null))
  }
  /**
   * Uses `get` instead of `getCached`, and neither waits for `underWay` nor empties the cache,
   * unlike `doctorSearch`.
   */
  doctorTypeAheadSearchNew = async (params: DoctorSearchParams & { content: string }) => {
    const found = await this.#part(endpoints.doctor_type_ahead_new).get<ProviderSuggestions | null>({ ...params, content: asListed(params.content) })
    return { specialities: recordsOf(found?.specialities), results: recordsOf(found?.results) }
  }
  getAllDoctors = () => this.#one(endpoints.doctor_all).get<ProviderRecord[]>()
  /** Who practises at a place; with `is_alias` the id is a facility's code. */
  practiceLocationsProvidersSearch = async (id: number | string, params: { is_alias?: boolean, ignore_error?: boolean } = {}) => {
    const found = await this.#part(endpoints.vaccine_location_providers, id)
      .getCached<{ count: number, results: LocationProvider[] | null } | null>(params)
    return { ...found, results: recordsOf(found?.results) }
  }

  // Providers

  doctorProfile = async (id: number | string, params: ProviderDetailParams = {}) => {
    await this.underWay
    return this.#one(endpoints.doctor.base, id).get<ProviderRecord>(params)
  }
  /**
   * `change` sits inside the wrapper, so the onboarding check receives the promise that `change`
   * returns.
   */
  addDoctor = addsProvider('addDoctor', (body: DoctorForm) =>
    this.change(this.#one(endpoints.doctor_add).post<ProviderRecord>(body)))
  editDoctor = (id: number, body: DoctorForm) =>
    this.change(this.#one(endpoints.doctor.base, id).put<ProviderRecord>(body))
  deleteDoctor = (id: number) => this.change(this.#one(endpoints.doctor.base, id).remove())
  undeleteDoctor = (id: number) => this.change(this.#one(endpoints.doctor.base, id, endpoints.doctor.undelete).put({}))
  /**
   * A second call undoes the first. Use `mark` if the wanted state is known.
   */
  doctorFavoriteToggle = addsProvider('doctorFavoriteToggle', (id: number) =>
    this.change(this.#one(endpoints.doctor.base, id, endpoints.doctor.favorite).post<Marked>({})))
  doctorPCPToggle = addsProvider('doctorPCPToggle', (id: number) =>
    this.change(this.#one(endpoints.doctor.base, id, endpoints.doctor.pcp).post<Marked>({})))

  /** The platform can only toggle a mark, so read it first: an earlier try or another tab may have set it. */
  mark = (id: number, mark: 'favorite' | 'pcp', isOn: boolean, isFacility = false): Promise<Marked> => this.change((async () => {
    // Asks directly instead of through `doctorProfile` or `facilityDetail`, which would await
    // `underWay` while this code itself runs within `change`.
    const record = await this.#part(isFacility ? endpoints.facility.base : endpoints.doctor.base, id).get<ProviderRecord>()
    // `!!` makes a missing mark count as off. With `favorite` undefined and `isOn` false, nothing
    // is sent, and the empty answer has no `connected_first_time`, so the profile offers nothing.
    if (!!record[mark] === isOn) return {}
    return isFacility ? this.facilityFavoriteToggle(id) : mark === 'pcp' ? this.doctorPCPToggle(id) : this.doctorFavoriteToggle(id)
  })())

  // Facilities and places

  facilityDetail = async (id: number | string, params: ProviderDetailParams = {}) => {
    await this.underWay
    return this.#one(endpoints.facility.base, id).get<FacilityRecord>(params)
  }
  addFacility = addsProvider('addFacility', (body: FacilityForm) =>
    this.change(this.#one(endpoints.facility.base).post<FacilityRecord>(body)))
  editFacility = (id: number, body: FacilityForm) =>
    this.change(this.#one(endpoints.facility.base, id).put<FacilityRecord>(body))
  deleteFacility = (id: number) => this.change(this.#one(endpoints.facility.base, id).remove())
  /**
   * The last part of the path is shared with `undeleteDoctor`, so a change to
   * `endpoints.doctor.undelete` affects both.
   */
  undeleteFacility = (id: number) =>
    this.change(this.#one(endpoints.facility.base, id, endpoints.doctor.undelete).put({}))
  facilityFavoriteToggle = addsProvider('facilityFavoriteToggle', (id: number) =>
    this.change(this.#one(endpoints.facility.base, id, endpoints.facility.favorite).post<Marked>({})))

  locationDetail = (id: number | string, params: Position = {}) =>
    this.#part(endpoints.place_detail.base, id).get<PlaceDetail>(params)
  toggleLocationFavorite = (id: number | string) =>
    this.#one(endpoints.place_detail.base, id, endpoints.place_detail.favorite).put({})

  /**
   * Both requests start before `#hybrid` runs, because they are its arguments. `ignore_error`
   * follows the spread, so callers can't switch it off.
   */
  doctorProfilePssHybrid = (
    id: number | string, params: ProviderDetailParams, client: PssClient[], searchPosition?: PssPosition,
  ) => this.#hybrid(
    this.doctorProfile(id, { ...params, ignore_error: true }),
    this.services.providerSearchService.getProviderDetails({
      id_: [String(id)], client, search_position: searchPosition,
    }), providerDetail)

  /**
   * The platform gets the part of the id after the alias prefix, the search the whole id. Prefix
   * plus `123` becomes `123`; an id without the prefix, such as `45`, stays as it is.
   */
  facilityDetailPssHybrid = (
    id: number | string, params: ProviderDetailParams, client: PssClient[], searchPosition?: PssPosition,
  ) => this.#hybrid(
    this.facilityDetail(String(id).split(OV_CONSTANTS.FACILITY_ALIAS_PREFIX).at(-1)!, { ...params, ignore_error: true }),
    this.services.providerSearchService.getFacilityDetails({
      id_: [String(id)], client, search_position: searchPosition,
    }), facilityDetail)

  /**
   * The search decides whether the profile exists; the platform's answer only enriches it.
   */
  async #hybrid<Detail extends ProviderRecord | FacilityRecord>(
    platform: Promise<Detail>, search: Promise<HybridDetail<Detail> | null>,
    merge: (known: Detail, found: HybridDetail<Detail>) => Detail,
  ): Promise<HybridDetail<Detail>> {
    // Remember the transition before waiting, to tell afterwards whether the member has moved on.
    const page = router.globals.successfulTransitions.peekTail()
    // `allSettled` lets the platform fail without losing the search's answer, which `Promise.all`
    // would reject.
    const [known, found] = await Promise.allSettled([platform, search])
    if (found.status === 'rejected' || !found.value) {
      // Open the error page only if the member is still on the profile.
      if (router.globals.successfulTransitions.peekTail() === page) {
        void leaveFor('page_not_found', {}, { replace: true })
      }
      // Throw even after opening the error page, so that callers never go on without a record. An
      // answer of `null` has no reason of its own, hence the new error.
      throw found.status === 'rejected' ? found.reason : new Error('The search has no such provider.')
    }
    return known.status === 'fulfilled' ? merge(known.value, found.value) : found.value
  }

  // Lists and choices

  /** Resolves with `undefined` if either list fails to load. */
  async getSpecialties(): Promise<{ specialties: Speciality[], popularSpecialties: Speciality[] } | undefined> {
    try {
      const [specialties, popularSpecialties] = await Promise.all([
        this.getDoctorSpecialities(true), this.getPopularSpecialities(true)])
      // Runs after both lists have loaded, so a failure of either leaves both fields as they were.
      Object.assign(this, { specialities: specialties, popularSpecialties })
      return { specialties, popularSpecialties }
    } catch { /* Searches work without specialities. */ }
  }
  getDoctorSpecialities = async (cache?: boolean) => recordsOf(await this.#listed<Speciality[] | null>('doctor_specialities', cache))
  getPopularSpecialities = async (cache?: boolean) => recordsOf(await this.#listed<Speciality[] | null>('popular_specialities', cache))
  /** Kinds of facilities, by language. */
  getProviderSubTypes = async (cache?: boolean) =>
    listsOf(await this.#listed<Record<string, FilterChoice[]> | null>('provider_sub_types', cache))
  /**
   * A filter whose list is `null` is absent from the answer, so look up a name with care for
   * `undefined`.
   */
  providerFilterChoices = async (params: { filter_options?: string[] }, cache?: boolean): Promise<ProviderFilterChoices> =>
    listsOf(await this.#listed<Record<string, FilterChoice[]> | null>('provider_filters', cache, params))

  // Appointments, coverage, partners

  getAppointmentProviderSlots = async (params: SlotQuery, randomize?: boolean) => {
    // Both endpoints take the same query; without `randomize`, `get_slot` is asked.
    const { get_randomize_slot, get_slot } = endpoints.appointments
    return recordsOf(await this.#part(randomize ? get_randomize_slot : get_slot).get<AppointmentSlot[] | null>(params))
  }
  getReasonsForVisit = (params: object) =>
    this.#part(endpoints.appointments.visit_reasons).get<{ id: number, reason: string }[]>(params)
  checkInsuranceCoverage = (params: ProviderId & { insurance: number | string }) =>
    this.#part(endpoints.check_coverage).get<Coverage>(params)
  /** Returns the address of the partner's page, which signs the member in. */
  clientSSOLogin = () => this.#part(endpoints.client_sso_login).ask<{ redirection_url: string }>()
  /**
   * Not in the background, unlike the other requests of this section.
   */
  submitPhysicianAffidavit = (body: object) => this.#one(endpoints.physician_affidavit).post(body)
}

declare module '@/core/orvia' {
  interface Services { doctorsService: DoctorsService }
}
Orvia.service('doctorsService', (services) => new DoctorsService(services))
// The arrow function looks the service up when the member is forgotten, not while this module
// loads.
forgetWithMember({ forget: () => Orvia.services.doctorsService.forget() })
