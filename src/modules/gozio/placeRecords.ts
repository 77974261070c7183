import type { Address } from '@/shared/commonUtils/text/getFullAddress'
import type { PlaceHours } from './placeDetail'

/** A place on the client's campuses, as a list has it. */
export interface Place extends Address {
  place_id: string
  name: string
  image?: string | null
  /** In miles, from the position that was sent, else from home. */
  distance?: number | string | null
  hours?: PlaceHours | null
  /** Its campus. */
  parent_site?: { name: string }
  child_sites?: { place_id: string, name: string }[]
  /** Website for booking a spot in the waiting line. */
  external_url?: string | null
}
/** A place with the distance that the phone has measured: `distanceInFeet` to sort by, `feet` to show. */
export interface MeasuredPlace extends Place { distanceInFeet?: number, feet?: string }

export interface PlaceSearchAnswer { count: number, next?: string | null, results: Place[] }
export interface PlaceQuery {
  search?: string
  latitude?: number
  longitude?: number
  page?: number
  page_size?: number
  sort?: string
  /** The campus that the member is on. */
  onsite_id?: string
  is_favorite?: boolean
  save_my_spot?: boolean
  indoor_map?: boolean
  grouping_id?: string
  location_category?: string
  parent_id?: string
}

/** An entry of the explore page that opens a list of places. */
export interface PlaceGroup {
  category: string
  display_text: string
  /** `display_text` untranslated, for analytics. */
  text_raw: string
  grouping_id?: string | null
  location_category?: string | null
  icon?: string | null
}

/** What the indoor maps need to know of a place. */
export interface IndoorMapDetails {
  name: string
  /** Goes to the maps unparsed. */
  places_json: string
  default_place_id: string
  parent_site_id: string
  locations: { latitude: number, longitude: number }[]
}

/** Where the member's car stands; one for each member. */
export interface SavedParking {
  site_id?: string
  place_id?: string | null
  x?: number | string | null
  y?: number | string | null
  image?: string | null
}
