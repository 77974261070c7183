import type { Choice } from '../../records/choice'

export interface StateChoice { value: string, displayText: string }

/** Where to search, and how far from there. Only the fields that the kind of place needs are there. */
export interface LocationSelection {
  distance?: Choice
  locationSelect?: Partial<Choice>
  city?: string
  state?: StateChoice
  zipcode?: string
}
