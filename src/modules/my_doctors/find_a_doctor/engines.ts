/*
 * Asks one of two search engines for care, the platform or the provider search service, and brings
 * either answer into the same `FoundPage`. `isForPlatform` tells whether the filters need the
 * platform; `askPlatformInstead` then turns speciality names into ids, while `askService` sends
 * the names in the query that `serviceQuery` builds. `askForOwn` uses both, platform first,
 * because the service is asked by the NPIs found there. Nothing is remembered between calls, so
 * the caller passes what is loaded already in `held` and `before`.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { isCalled } from '@/core/texts/isCalled'
import { generateUniqueId } from '@/shared/commonUtils/text/generateUniqueId'
import { pssClient } from '@/shared/doctor_card/freeTimes'
import type { DoctorSearchParams, Position, Speciality } from '@/shared/records/providerRecords'
import type { ProviderSearchResponse, PssClient, PssPosition, PssQuery } from '@/shared/records/providerSearch'
import { platformResult, serviceResult } from './careResult'
import type { CardContext, CareResult } from './careResult'
import { careInEnglish, EMERGENCY_IN_SERVICE } from './searchForm'
import type { SearchForm } from './searchForm'

const { FACILITY_ALIAS_PREFIX, FIND_CARE: { SEARCH_LIMIT }, SORT_OPTIONS, specialities } = OV_CONSTANTS
/**
 * Size of a page of the service. Offsets and the test for a full page both rest on it: page 3
 * starts at offset 50.
 */
const PAGE = 25
/**
 * Both engines stop offering further pages at this number of results, whatever the total. For the
 * service that is page 12, as 12 * 25 = 300.
 */
const MOST = 300

export interface Search {
  form: SearchForm
  request: DoctorSearchParams
  context: CardContext
  /** The position from which distances count. */
  from?: Position
  /** Number of results that are loaded already. */
  held?: number
  /**
   * An earlier page of the same search. `askPlatform` takes the total and `hasMemberConnections`
   * from it, so they stay the same while the list grows; `askService` doesn't read it.
   */
  before?: FoundPage
}
export interface FoundPage {
  results: CareResult[]
  next: boolean
  total: number
  /** `total` as a text, such as "1000+". */
  count: string
  hasMemberConnections?: boolean
  /** Specialities of the results, to filter by. */
  specialities?: string[]
}

/** A damaged record becomes an unreadable entry; the others still show. */
export const readEach = <Found>(found: Found[], one: (found: Found) => CareResult): CareResult[] => found.map((record) => {
  try {
    return one(record)
  } catch (error) {
    Orvia.services.commonUtils.captureException(error)
    // The key is generated because reading the record's own id may be what failed, and entries
    // still need distinct keys.
    return { key: generateUniqueId(), isUnreadable: true, isFacility: false, points: [], details: { name: '' } }
  }
})

/**
 * The caller must raise `held` with each page, since it decides on `next`: with 30 held, 10 new
 * and a total of 60, 40 is below 60 and the list goes on. An empty page ends the list even if the
 * total promises more, which keeps a caller from asking forever. A failed search rejects.
 */
export async function askPlatform({ doctorsService }: Services, search: Search, page: number): Promise<FoundPage> {
  const answer = await doctorsService.doctorSearch({ ...search.request, page })
  const { results } = answer
  // The total of the first page counts for all pages.
  const count = search.before?.total ?? answer.count
  return {
    results: readEach(results, (result) => platformResult(result, search.context)),
    // Count results, as the platform decides on the size of its pages.
    next: results.length > 0 && (search.held ?? 0) + results.length < Math.min(count, MOST),
    total: count, count: count > SEARCH_LIMIT ? `${SEARCH_LIMIT}+` : String(count),
    hasMemberConnections: search.before?.hasMemberConnections ?? answer.has_member_connections,
  }
}

/**
 * Sub-specialities follow their parent in one flat list, so a name can be looked up at either
 * level. If the answer is undefined or lacks the list, the result is empty.
 */
export async function everySpeciality({ doctorsService }: Services): Promise<Speciality[]> {
  const { specialties = [] } = await doctorsService.getSpecialties() ?? {}
  return specialties.flatMap((one) => [one, ...recordsOf(one.sub_specialities)])
}

/**
 * Uses the platform's search, for filters that the service lacks. Speciality
 * names become ids of the platform. Unknown ones become a text search.
 */
export async function askPlatformInstead(services: Services, search: Search, page: number): Promise<FoundPage> {
  // `specialtyNames` speaks the service's language, so the name for emergency care has to be
  // changed back, or it would match nothing in the platform's list.
  const names = specialtyNames(search.form).map((name) => name === EMERGENCY_IN_SERVICE ? specialities.emergencyCare : name)
  const known = (await everySpeciality(services)).filter(({ name }) => isCalled(name, ...names)).map(({ id }) => id)
  // The text search is used only if no name at all is known, and a text already in the request
  // goes before the name. Otherwise the ids join those of the request without duplicates: 5 with 5
  // and 81 gives 5 and 81.
  const request = names.length && !known.length ? { ...search.request, search: search.request.search ?? names[0] }
    : { ...search.request, speciality: [...new Set([...search.request.speciality ?? [], ...known])] }
  return askPlatform(services, { ...search, request }, page)
}

const CONFIGS: Record<string, string> = {
  velmont: 'velmont', bh_employee: 'brookhale_non_employee', ambrell: 'brookhale_non_employee',
}
/**
 * Copies the clients instead of changing what `pssClient` returned. A portal that `CONFIGS`
 * doesn't list gets `config: undefined`.
 */
export const serviceClient = (): PssClient[] => pssClient().map((client) => ({ ...client, config: CONFIGS[THEME_CONSTANTS.APP_PORTAL] }))
/**
 * Without a position the distance isn't sent either, as it would have no centre. Null values
 * become undefined.
 */
export const servicePosition = (from?: Position, distance?: number | null): PssPosition | undefined =>
  from && { distance: distance ?? undefined, lat: from.latitude ?? undefined, lon: from.longitude ?? undefined }

const ORDERS: Record<string, NonNullable<PssQuery['order_by']>[0]['field']> = {
  [SORT_OPTIONS.AVAILABILITY]: 'next_available', [SORT_OPTIONS.ALPHABET]: 'first_name', [SORT_OPTIONS.DISTANCE]: 'distance',
}

/**
 * The first case that applies wins, so either COVID choice hides the chosen specialities.
 * `specialityName` may be a single text or a list, and blank names drop out. Emergency care is
 * renamed last, because the comparison needs the name that `careInEnglish` returns.
 */
function specialtyNames({ isAdultVaccine, isCovidProvider, specialityName }: SearchForm): string[] {
  if (isAdultVaccine) return [specialities.covidFlu]
  if (isCovidProvider) return [specialities.covidProvider]
  return [specialityName ?? []].flat().filter(Boolean).map(careInEnglish)
    .map((name) => name === specialities.emergencyCare ? EMERGENCY_IN_SERVICE : name)
}

/** Filters that the service lacks need the platform's search, and so do specialities whose names failed to load. */
export const isForPlatform = (
  { conditions, covid_vaccine_location, facilities, in_person_or_virtual, programs, specialities: ids, specialityName, treatments }: SearchForm,
) => covid_vaccine_location || [conditions, facilities, in_person_or_virtual, programs, treatments, specialityName?.length ? [] : ids]
  .some((chosen) => chosen?.length)

/**
 * Undefined stands for a filter that isn't set and is removed at the end. For `id_`, the given
 * `npis` go before recommended facilities, and those before the NPIs of the request.
 */
export function serviceQuery({ form, from, request }: Search, page: number, npis?: string[]): PssQuery {
  const names = specialtyNames(form)
  const order = form.sort_by && ORDERS[form.sort_by.value]
  // Tests for a number rather than for truth, so that age 0 still filters, with `gte` and `lte`
  // both 0.
  const age = Number.isFinite(request.patient_age) ? request.patient_age : undefined
  const query: PssQuery = {
    client: serviceClient(), limit: PAGE, offset: (page - 1) * PAGE, filter_values: ['specialty'], scoring: {},
    accepting_new: request.accepting_new || undefined,
    search: request.search || undefined,
    gender: request.gender ? request.gender === 'M' ? 'male' : 'female' : undefined,
    next_available_slot: request.available_before ? [{ end: request.available_before }] : undefined,
    language: request.languages?.map((id) => String(id).toLowerCase()),
    id_: npis ?? form.recommendedFacilityIds?.map((code) => FACILITY_ALIAS_PREFIX + code) ?? request.npis ?? undefined,
    ages_accepted: age === undefined ? undefined : { years: { gte: age, lte: age } },
    search_position: servicePosition(from, request.distance),
    covid_testing_location: request.covid_testing_location,
    specialty: names.length ? names.map((display) => ({ display })) : undefined,
    // Urgent care may be named only in the search box, so check that text, too.
    index: [request.search, typeof form.specialityName === 'string' && names[0]].includes(specialities.urgentCare) || form.only_facility_data ? ['practice'] : undefined,
    order_by: order ? [{ field: order, order: 'asc' }] : undefined,
    insurance: form.insurances?.length
      ? form.insurances.map((one) => ({ display: `${one.insurance_payor}-${one.insurance_plan}` })) : undefined,
  }
  // Drops undefined values only: a `false` or an empty list is still sent.
  return Object.fromEntries(Object.entries(query).filter(([, value]) => value !== undefined)) as unknown as PssQuery
}

/** Puts urgent care by video first, without duplicates. */
async function withTelehealth({ providerSearchService }: Services, query: PssQuery): Promise<ProviderSearchResponse> {
  // Both requests run at once. A failure of the main one still rejects the whole search.
  const [main, telehealth] = await Promise.all([
    providerSearchService.getProviders(query),
    // If this fails, the other results still show.
    providerSearchService.getProviders({ ...query, search: 'telehealth', limit: 5 }).catch(() => undefined),
  ])
  const urgent = recordsOf(telehealth?.data.providers?.results).filter(({ content }) => content?.includes('Urgent'))
  // A map keeps the place where an id was first set but takes the value set last. A video visit
  // found by both requests thus stands first, with the record of the main answer. Places that
  // share a name stay apart, as the id decides.
  const results = new Map([...urgent, ...recordsOf(main.data.providers?.results)].map((result) => [result.id, result]))
  return { data: { providers: { ...main.data.providers, results: [...results.values()] } } }
}

export async function askService(services: Services, search: Search, page: number, npis?: string[]): Promise<FoundPage> {
  const query = serviceQuery(search, page, npis)
  // Restricted to page 1, as the video visits would otherwise be put on top of each further page
  // again.
  const isExperiment = page === 1 && !!search.form.isUrgentCare
    && !!services.$featureFlags.fetchedFeatureFlags.telehealthExperiment
  const { data: { providers } } = await (isExperiment
    ? withTelehealth(services, query) : services.providerSearchService.getProviders(query))
  const results = recordsOf(providers?.results)
  const found = recordsOf(providers?.filter_values).find(({ field }) => field === 'specialty')
  // Past the last page, the total may be 0.
  const total = (results.length && providers?.total_count) || (search.held ?? 0) + results.length
  // Without a total the list ends with a page that isn't full.
  const isMore = providers?.total_count == null ? results.length >= PAGE : results.length > 0 && page * PAGE < total
  // On an empty page `specialities` is undefined rather than an empty list, so the caller can tell
  // "nothing learned" from "none to filter by".
  return {
    results: readEach(results, (result) => serviceResult(result, search.context)),
    next: isMore && page * PAGE < MOST,
    total, count: total < SEARCH_LIMIT ? String(total) : `${SEARCH_LIMIT}+`,
    specialities: results.length && found ? recordsOf(found.values).map(({ value }) => value) : undefined,
  }
}

/** The platform knows the member's own providers; the service adds details for those that it has. */
export async function askForOwn(services: Services, search: Search, page: number): Promise<FoundPage> {
  const own = await askPlatformInstead(services, search, page)
  const npiOf = ({ details }: CareResult) => [details.npi ?? []].flat().map(String)
  const npis = own.results.flatMap(npiOf)
  // An empty list of NPIs would still be sent as `id_`, so the service isn't asked at all.
  if (!npis.length) return own
  // If the service fails, the platform's records show.
  const known = await askService(services, { ...search, form: {}, request: {} }, 1, npis).catch(() => undefined)
  if (!known) return own
  const found = new Set(known.results.flatMap(npiOf))
  // Matches by NPI, as text, because the two engines give different keys to the same person. A
  // record without an NPI can't match and therefore stays.
  const others = own.results.filter((result) => !npiOf(result).some((npi) => found.has(npi)))
  // Paging and count remain those of the platform, whose list this is; the service's own `next`
  // and `total` are ignored.
  return { ...own, specialities: known.specialities, results: [...known.results, ...others] }
}
