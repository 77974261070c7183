import type { ProviderPlans } from '../commonUtils/care/getTiersData'
import type { Address } from '../commonUtils/text/getFullAddress'

export interface Speciality { id: number, name: string, aliases?: string[], sub_specialities?: Speciality[] | null }

export interface Position { latitude?: number | null, longitude?: number | null }
export interface ProviderAddress extends Address, Position { practice_location_name?: string, phone?: string }

export interface ProviderUser {
  full_name: string
  name_prefix?: string
  first_name?: string
  middle_name?: string
  last_name?: string
  name_suffix?: string
  /** Such as "MD". */
  qualification_codes?: string[]
  profile_pic?: string | null
  phone?: string
  email?: string
}

/** What records of people and of places have in common. */
interface CareRecord extends ProviderPlans {
  id: number
  specialities?: Speciality[]
  accepted_insurances?: string[]
  favorite?: boolean
  hide_favorite_section?: boolean
  /** Preferred by the member's client. */
  is_preferred?: boolean
  /** A key of `NETWORK_TYPE_CHOICES`. */
  network_type?: string
  /** A value of `TIERS`. */
  benefit_tier?: number
  rating_data?: { average_rating?: number, review_count?: number }
  can_book_appointment?: boolean
  next_available_appointment?: string | null
  /** Distance from where the member searched. */
  miles?: number
  /** False for an entry of the member's own, which may be changed. */
  show_to_others?: boolean
  has_medical_history?: boolean
  /** The member has a connection to this provider's records. */
  is_connected?: boolean
  /** The records come through the client's own patient portal. */
  is_mychart_enabled?: boolean
  provider_sub_type?: string
}

export interface ProviderPracticeLocation {
  practice_location_id: number
  practice?: string
  address?: ProviderAddress & { is_duplicate?: boolean }
  practice_phone?: string
  scheduling_phone_numbers?: string[]
  can_book_appointment?: boolean
  miles?: number
}

interface Residency { residency_program?: string, residency_start_year?: number, residency_end_year?: number }

export interface ProviderRecord extends CareRecord {
  npi?: string
  user: ProviderUser
  languages?: { long_name: string }[]
  /** Nearest first. */
  practice_locations?: ProviderPracticeLocation[]
  practice?: string
  physician_practice_location_id?: number
  pcp?: boolean
  is_pcp_restricted?: boolean
  can_toggle_pcp?: boolean
  is_primary_care?: boolean
  /** A value of `ACCUMULATED_DOCTOR_PROFILE_STATUS`. */
  accumulated_status?: number
  any_un_authorized_location?: boolean
  med_school?: string
  med_school_end_year?: number
  /** The platform nests each one in `residency`, the provider-search service doesn't. */
  residencies?: (Residency & { residency?: Residency })[]
  internships?: { display_name: string, year?: number }[]
  fellowships?: string[]
  certifications?: string[]
  /** May hold markup. */
  about?: string
  /** Only the provider-search service sends this. */
  providers?: { results?: { bookable?: { online?: boolean } }[] }
}

export interface VaccineLocationSettings {
  fully_booked?: boolean
  few_spots_left?: boolean
  show_multiple_providers_slot?: boolean
}

export interface FacilityPracticeLocation extends ProviderAddress {
  practice_location_id: number
  name?: string
  place_id?: string
  location_url?: string
  scheduling_phone_numbers?: string[]
  /** Day in English and lower case, with "_opening_time" or "_closing_time", to a time such as "08:00". */
  scheduling_time?: Record<string, string | null>
  extra_data?: { parking_info?: string, services_offered?: string[] | null } | null
  vaccine_location_settings?: VaccineLocationSettings
  miles?: number
  /** Only the provider-search service sends this. */
  is_alias_present?: boolean
  is_duplicate?: boolean
}

/** A practice, an urgent care or emergency location, or a laboratory. */
export interface FacilityRecord extends CareRecord {
  /** Its code at the provider-search service. */
  alias?: string
  name: string
  image?: string
  icon_url?: string
  favorited_icon_url?: string
  phone?: string
  /** Nearest first. */
  practice_locations?: FacilityPracticeLocation[]
  /** A partner's page to reserve a spot. */
  booking_url?: string
  is_lab?: boolean
  /** The organisation whose portal has the records of a laboratory. */
  parent_organization?: number
  provider_sub_type_name?: string
  /** A value of `ACCUMULATED_DOCTOR_PROFILE_STATUS`. */
  mrc_status?: number
  if_unauthorized?: boolean
  has_associated_physicians?: boolean
}

/** A result of the provider-search service, without `id` if the platform doesn't know it. */
export type HybridDetail<Detail extends CareRecord> = Omit<Detail, 'id'> & { id?: number }

interface SearchResult {
  id?: number
  practice_locations?: (ProviderPracticeLocation & { id?: number, distance?: number, vaccine_location_settings?: VaccineLocationSettings })[]
  location_list?: ProviderAddress[]
  nearest_address?: ProviderAddress & { practice_name?: string }
  miles?: number
  is_closest?: boolean
  favorite?: boolean
  pcp?: boolean
  is_preferred?: boolean
  is_client_provider?: boolean
  booking_url?: string
  bookable?: { online?: boolean }
  next_available_appointment?: string | null
}
export type ProviderSearchResult = SearchResult & (
  { is_practice: true, result_object: FacilityRecord } | { is_practice: false, result_object: ProviderRecord })

export interface ProviderSearchPage {
  count: number
  /** Address of the next page. */
  next?: string | null
  results: ProviderSearchResult[]
  has_member_connections?: boolean
  reqParams?: { search?: string }
}

/** Parameters of the provider search. Only those with a value are sent. */
export interface DoctorSearchParams {
  /** Counted from 1. */
  page?: number
  page_size?: number
  search?: string | null
  physician_data_only?: boolean | null
  practice_data_only?: boolean | null
  client_providers_only?: boolean
  /** Only the member's own providers. */
  show_associated_providers?: boolean
  patients_pcp?: boolean
  patients_favorite?: boolean
  mrc_flow?: boolean
  accepting_new?: boolean | null
  /** In miles. */
  distance?: number | null
  zipcode?: string | null
  latitude?: number | null
  longitude?: number | null
  state?: string
  gender?: string | null
  condition?: (number | string)[] | null
  facilities?: (number | string)[] | null
  programs?: (number | string)[] | null
  speciality?: (number | string)[] | null
  treatment?: (number | string)[] | null
  languages?: (number | string)[] | null
  in_person_or_virtual?: (number | string)[] | null
  covid_testing_location?: boolean
  covid_vaccine_location?: boolean
  hospital_location_only?: boolean
  /** Ids of plans. */
  insurances?: (number | string)[]
  show_excluded_specialities?: boolean
  npis?: string[] | null
  /** A day such as "2027-01-05". */
  available_before?: string
  sort?: string | null
  patient_age?: number
  /** The facility whose providers are wanted. */
  practice?: number
}

export interface ProviderDetailParams extends Position {
  /** With `is_npi` the id is an NPI, with `is_alias` the code of a facility. */
  is_npi?: boolean
  is_alias?: boolean
  use_parent_org?: boolean
  provider_credential_workflow?: boolean
  include_mrc_info?: boolean
  mrc_flow?: boolean
  physician_practice_location_id?: number
  practice_location_latitude?: number
  practice_location_longitude?: number
  covid_testing_location?: boolean
  covid_vaccine_location?: boolean
  hospital_location_only?: boolean
  state?: string
  ignore_error?: boolean
}

export interface ProviderSuggestions {
  specialities: Speciality[]
  results: {
    id: number
    /** Holds the id if `id` is missing. */
    result_object?: { id: number }
    name?: string
    full_name: string
    is_practice?: boolean
    profile_image?: string
    user?: ProviderUser
    address?: string
    city?: string
    state?: string
  }[]
}

/** Who practises at a facility, as its profile lists them. */
export interface NearbyProvider { id: number, name: string, specialities: string, image?: string }

/** Who gives vaccinations at a place. */
export interface LocationProvider {
  id: number
  profile_photo?: string
  practice_location_id?: number
  vaccine_location_settings?: VaccineLocationSettings
}

export interface FilterChoice { id: number | string, name: string }
export type ProviderFilterChoices = Partial<Record<
  'facilities' | 'conditions' | 'treatments' | 'languages' | 'programs' | 'gender' | 'in_person_or_virtual', FilterChoice[]>>

interface HandWrittenRecord extends Record<'address_line_1' | 'city' | 'state' | 'zipcode' | 'phone', string> {
  address_line_2?: string
  /** Ids of the specialities. */
  specialities?: string[]
}
export interface DoctorForm extends HandWrittenRecord { first_name: string, last_name: string, practice_name: string }
export interface FacilityForm extends HandWrittenRecord { name: string, facilityType: number, provider_sub_type: number }

/** Whether a plan pays, and at which places of a facility. */
export interface Coverage { is_covered: boolean, practice_locations?: number[] }
