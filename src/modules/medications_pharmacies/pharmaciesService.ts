import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { asListed } from '@/core/texts/contains'

export interface Pharmacy {
  id: number
  name: string
  store_number?: string | null
  address_line_1: string
  address_line_2?: string | null
  city: string
  state: string
  zipcode: string
  /** Ten digits. */
  phone?: string | null
  latitude?: number | null
  longitude?: number | null
  /** Distance from the searched place. */
  miles?: number
  favorite?: boolean
  /** Absent unless the pharmacy is one of the member's own. */
  member_pharmacy?: { favorite: boolean, current: boolean } | null
  open_24_hours?: boolean
  open_hours?: string | null
}

export interface PharmacySearchQuery {
  search?: string
  page?: number
  latitude?: number
  longitude?: number
  /** In miles. */
  distance?: number
  zipcode?: string
  /** Only those in the member's own state. */
  filter_member_state?: true
  favorite?: true
}
export interface PharmacySearchPage { results: Pharmacy[], next?: string | null, previous?: string | null, count: number }

/** A pharmacy that the directory lacks, as the member describes it. */
export type PharmacyEntry =
  Record<'name' | 'address_line_1' | 'city' | 'state' | 'zipcode' | 'phone', string> & { address_line_2?: string }

const { APIUrls: { endpoints }, SERVICE_CACHE_TIME } = OV_CONSTANTS
const { base, favorite } = endpoints.pharmacies

/** The directory of pharmacies, and the member's own among them. */
export class PharmaciesService {
  constructor(private services: Services) {}

  getPharmacies = (params: object = {}, useCache = true) =>
    this.services.cacheService.cacheApiCall<Pharmacy[]>(base, base, SERVICE_CACHE_TIME.INFINITE, useCache, params).then(recordsOf)
  getPharmacyDetail = (id: number, params: { ignore_error?: boolean } = {}) =>
    this.services.Divurodarez.one(base, id).get<Pharmacy>(params)

  getPharmacySearchResult = (query: PharmacySearchQuery) =>
    this.#directory(endpoints.pharmacies_search).get<PharmacySearchPage>({ ...query, search: asListed(query.search) })
      .then((page) => ({ ...page, results: recordsOf(page.results) }))
  pharmacyTypeAheadSearch = (query: Pick<PharmacySearchQuery, 'search' | 'latitude' | 'longitude'>) =>
    this.#directory(endpoints.pharmacies_typeahead).get<Pharmacy[]>({ ...query, search: asListed(query.search) }).then(recordsOf)

  /** Makes the pharmacy the member's current one or, with `removeItem`, removes it from their list. */
  currentToggle = (id: number, removeItem?: boolean) =>
    this.#change(this.services.Divurodarez.one(base, id, favorite).inBackground().post({ removeItem }))

  validatePhoneNumber = (phone: string) => this.#directory(endpoints.valdate_phonenumber).ask({ phone })
  /** Pharmacies in the directory that may be the same. */
  matchPharmacy = (entry: PharmacyEntry) => this.#directory(endpoints.pharmacies_match).get<Pharmacy[]>(entry).then(recordsOf)
  addPharmacy = (body: PharmacyEntry | { pharmacy_id: number }) =>
    this.#change(this.#directory(endpoints.pharmacies_add).post<Pharmacy>(body))

  /** In the background, as a failure must not lead away from half-filled forms. */
  #directory = (path: string) => this.services.Divurodarez.one(path).inBackground()
  /** Clears the cached list of the member's pharmacies. */
  #change = <T>(request: Promise<T>) => request.finally(() => this.services.cacheService.clearCache(base))
}

declare module '@/core/orvia' {
  interface Services { pharmaciesService: PharmaciesService }
}
Orvia.service('pharmaciesService', (services) => new PharmaciesService(services))
