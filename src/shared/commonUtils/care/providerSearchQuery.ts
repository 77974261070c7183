/** What the provider search is opened with; it travels encoded in the state's `providerData`. */
export interface ProviderSearchQuery {
  isUrgentCare?: boolean
  isEmergencyCare?: boolean
  isPrimaryCare?: boolean
  isAdultVaccine?: boolean
  isCovidProvider?: boolean
  search?: string
  /** Ids. */
  specialities?: number[]
  /** A text names the kind of care that the search is for; a list was chosen among the filters. */
  specialityName?: string | string[]
  only_facility_data?: boolean
  [filter: string]: unknown
}
