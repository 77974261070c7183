/**
 * Joins the parts that are present with commas, the state and ZIP code included, so a missing
 * second line leaves no gap.
 */
export interface Address {
  address_line_1?: string | null
  address_line_2?: string | null
  city?: string | null
  state?: string | null
  zipcode?: string | null
}

export const getFullAddress = ({ address_line_1, address_line_2, city, state, zipcode }: Address): string =>
  [address_line_1, address_line_2, city, state, zipcode].filter(Boolean).join(', ')
