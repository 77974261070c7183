/** In miles. */
export interface RadiusChoice { id: number, display_text: string }
export interface LocationChoice { id: number, display_text: string }
export interface StateChoice { value: string, displayText: string }

/** Where to search, and how far from there. Only the fields that the kind of place needs are there. */
export interface LocationSelection {
  distance?: RadiusChoice
  locationSelect?: Partial<LocationChoice>
  city?: string
  state?: StateChoice
  zipcode?: string
}
