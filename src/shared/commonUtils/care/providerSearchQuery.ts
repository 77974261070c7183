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
  specialityName?: string
  only_facility_data?: boolean
  [filter: string]: unknown
}
