import type { Address } from '@/shared/commonUtils/text/getFullAddress'

/** By weekday, Sunday first: `true` is open all day, `false` closed, else pairs of opening and closing times (930 is 9:30). */
export type PlaceHours = (boolean | [opens: number, closes: number][])[]

export interface PlaceContact { label: string, contact: string, contact_type: number | string, icon_img?: string }

/** A place on the campus of a hospital, to which the app shows the way. */
export interface PlaceDetail extends Address {
  id: number
  name: string
  /** May contain HTML. */
  description?: string
  media?: { image: string }[]
  /** In miles. */
  distance?: number
  hours?: PlaceHours | null
  contacts?: PlaceContact[]
  /** `location_type` is a value of `PLACE_LOCATION_TYPE`. */
  locations?: { latitude: number, longitude: number, location_type: string }[]
  parent_site?: { place_id: string }
  has_indoor_navigation?: boolean
  is_map_enabled?: boolean
  has_amenities?: boolean
  is_favorite?: boolean
}
