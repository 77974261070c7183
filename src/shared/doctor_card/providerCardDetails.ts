import type { Services } from '@/core/orvia'
import type { Address } from '../commonUtils/text/getFullAddress'
import type { VaccineLocationSettings } from '../records/providerRecords'
import type { ProviderSearchResponse } from '../records/providerSearch'

export interface CardAddress extends Address {
  latitude?: number | null
  longitude?: number | null
  /** Page with detailed directions. */
  location_url?: string
}
export interface CardLocation extends CardAddress {
  /** The same as `practice_location_id`, as searches call it. */
  id?: number
  practice_location_id?: number
  name?: string
  practice_name?: string
  /** In whole miles. */
  distance?: number
  scheduling_phone_numbers?: string[]
  phone?: string
  practice_phone?: string
  can_book_appointment?: boolean
}

/** Starts the booking, with the provider-search service's answer if the card has requested free times. */
type Book = (answer?: ProviderSearchResponse) => void

export interface ProviderCardDetails {
  id?: number | string
  npi?: string | string[]
  name: string
  /** Specialities, in one line. */
  desg?: string
  speciality?: string
  profileImage?: string | null
  isFacility?: boolean
  /** The card heads the profile instead of standing in a list. */
  isProfileView?: boolean

  favorite?: boolean
  isPrimaryCare?: boolean
  logo?: boolean
  ratingData?: { average_rating?: number, review_count?: number }
  show_tiers_data?: boolean
  /** A value of `TIERS`. */
  benefit_tier?: number | ''
  /** "In Network" or "Out of Network". */
  network_type?: string

  /** In whole miles. */
  distance?: number | null
  /** Where the distance is measured from. */
  locationText?: string
  address?: CardAddress
  practiceLocations?: CardLocation[]
  providerPhone?: string
  phone?: string

  /** ISO time. */
  nextAvailableAppointment?: string | null
  /** Present when the card requests the next free time itself. */
  providerService?: Pick<Services['providerSearchService'], 'getProviders'>
  bookable?: { online?: boolean | null } | null
  canBookAppointment?: boolean
  bookAppointmentClick?: Book
  canBookCall?: boolean

  // Only for facilities

  /** Code at the provider-search service. */
  alias?: string
  is_telehealth?: boolean
  isUrgentCare?: boolean
  isEmergencyCare?: boolean
  vaccineSettings?: VaccineLocationSettings
  operationTime?: { day: string, time: string }[]
  parkingInfo?: string
  isBookableOnline?: boolean
  canBookUrgentCareAppointment?: boolean
  /** A partner's page for reserving a spot. */
  bookingUrl?: string
  handleReserveMySpot?: Book
}

/** Buttons on a profile, under a heading of their own. */
export interface CardActionSection {
  sectionName: string
  icon?: string
  buttons: {
    id?: string
    text: string
    class?: string
    icon?: string
    condition?: boolean
    mixpanel?: string
    onClick: () => void
  }[]
}
export interface CardTag { text: string, class?: string }
