/** What the provider search opens with, encoded in the state's `providerData`. */
export interface ProviderSearchQuery {
  isUrgentCare?: boolean
  isEmergencyCare?: boolean
  isPrimaryCare?: boolean
  isAdultVaccine?: boolean
  isCovidProvider?: boolean
  search?: string
  specialities?: number[]
  /** A text if the search is for one kind of care, a list if chosen among the filters. */
  specialityName?: string | string[]
  only_facility_data?: boolean
  [filter: string]: unknown
}
