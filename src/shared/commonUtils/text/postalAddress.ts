import { toTitleCase } from '../../filters/toTitleCase'
import type { Address } from './getFullAddress'

/** "1200 20th Street South, Birmingham, AL 35205", whichever case it was typed in. */
export const postalAddress = ({ address_line_1, address_line_2, city, state, zipcode }: Address): string => [
  toTitleCase(address_line_1), toTitleCase(address_line_2), toTitleCase(city),
  [state?.toUpperCase(), zipcode].filter(Boolean).join(' '),
].filter(Boolean).join(', ')
