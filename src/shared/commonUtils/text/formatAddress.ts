import { toTitleCase } from '../../filters/toTitleCase'
import type { Address } from './getFullAddress'

/** An address in one line, whichever case it was typed in. */
export const formatAddress = ({ address_line_1, address_line_2, city, state, zipcode }: Address): string => [
  toTitleCase([address_line_1, address_line_2, city].filter(Boolean).join(' ')), state?.toUpperCase(), zipcode,
].filter(Boolean).join(' ')
