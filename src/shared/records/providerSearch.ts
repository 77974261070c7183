import type { ProviderPlans } from '../commonUtils/care/getTiersData'

/** The service has every field in its answers; what it doesn't know is null. */
type Known<Fields> = { [Name in keyof Fields]?: Fields[Name] | null }

export type PssLocation = Known<{
  address: Known<{ name: string, line: string[], city: string, state: string, postalCode: string }>
  position: { lat: number, lon: number }
  telecom: { system: string, value: string }[]
  distanceInMiles: number
}>

/** A provider or a facility as the provider-search service finds it. */
export interface PssProviderResult extends ProviderPlans, Known<{
  npi: string | string[]
  /** "practice" for a facility. */
  type: string
  is_practice: boolean
  /** Name of a facility. */
  content: string
  name: Known<{ given: string[], family: string }>[]
  qualification: (Known<{ display: string }> | null)[]
  specialty: (Known<{ display: string, system: string }> | null)[]
  location: PssLocation[]
  photo: { url: string }[]
  /** Dates with a time. */
  next_available_slot: { start: string }[]
  facility_id: string
  phone: string
  bookable: { online?: boolean | null }
  patients_favorite: boolean
  pcp: boolean
}> {
  /** The NPI of a provider; a facility's begins with "Velmont-Alias-". */
  id: string
}

export interface PssClient { id?: string, config?: string }
export interface PssPosition { distance?: number, lat?: number, lon?: number }

export interface PssQuery {
  id_?: string | string[]
  client: PssClient[]
  search?: string
  accepting_new?: boolean
  gender?: 'male' | 'female'
  next_available_slot?: { end: string }[]
  language?: string[]
  ages_accepted?: { years: { gte: number, lte: number } }
  search_position?: PssPosition
  covid_testing_location?: boolean
  specialty?: { display: string }[]
  index?: string[]
  order_by?: { field: 'next_available' | 'first_name' | 'distance', order: 'asc' }[]
  insurance?: { display: string }[]
  limit?: number
  offset?: number
  /** Fields for which the answer lists all values found. */
  filter_values?: string[]
  scoring?: Record<string, never>
}
export interface PssDetailQuery { id_: string[], client: PssClient[], search_position?: PssPosition }

export interface ProviderSearchResponse {
  data: {
    providers?: {
      results?: PssProviderResult[] | null
      total_count?: number | null
      filter_values?: { field: string, values: { value: string }[] }[] | null
    } | null
  }
}

/** `type` is "specialty", "alias" (another name for one), "practice" or another kind. */
export interface PssSuggestion { id?: string | null, text: string, type: string, field?: string | null }
export interface PssTypeaheadResponse { data: { providers?: { search_as_you_type?: PssSuggestion[] | null } | null } }
