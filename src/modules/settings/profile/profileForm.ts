export interface ProfileFormRecord {
  first_name?: string
  middle_name?: string
  last_name?: string
  address_line_1?: string
  address_line_2?: string
  city?: string
  /** Code of the state. */
  state?: string
  zipcode?: string
  email?: string
  phone?: string
  date_of_birth?: string
  /** Id of a gender choice. */
  gender?: string
  age?: number
  user?: { profile_pic?: string }
}

export const fullNameOf = ({ first_name, middle_name, last_name }: ProfileFormRecord) =>
  [first_name, middle_name, last_name].filter(Boolean).join(' ')
