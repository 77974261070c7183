import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { isCalled } from '@/core/texts/isCalled'
import { translate } from '@/core/texts/texts'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import type { ProviderSearchQuery } from '@/shared/commonUtils/care/providerSearchQuery'
import type { LocationSelection } from '@/shared/filters/location/locationSelection'
import type { DoctorSearchParams, Position } from '@/shared/records/providerRecords'
import type { VisitForSelection } from '@/shared/visit_for/visitForSelection'
import type { SortingChoice } from './commonFilterUtils'

const {
  LOCATION_CONSTANTS: { CITY_STATE_ID, HOME_ADDRESS_ID, MY_LOCATION_ID, ZIPCODE_ID }, specialities: { emergencyCare, primaryCare, urgentCare },
} = OV_CONSTANTS
/** Emergency care, as the provider-search service calls it. */
export const EMERGENCY_IN_SERVICE = 'Emergency Department'

/** Each kind of care, with its key in the client's settings and its name. */
export const CARE_MODES = {
  isPrimaryCare: ['primary_care', 'Primary Care'], isUrgentCare: ['urgent_care', urgentCare],
  isEmergencyCare: ['emergency_care', emergencyCare],
  isAdultVaccine: ['adult_covid_or_flu_vaccines', 'Adult Vaccines & COVID Testing'],
  isCovidProvider: ['employee_covid_testing', 'Velmont Employee COVID Testing'],
} as const
export const careModes = Object.keys(CARE_MODES) as (keyof typeof CARE_MODES)[]

type Ids = (number | string)[]

/** A search with its filters. The address keeps it for the way back. */
export interface SearchForm extends ProviderSearchQuery, LocationSelection, Position {
  isFavorite?: boolean
  isPCP?: boolean
  conditions?: Ids
  gender?: Ids
  treatments?: Ids
  facilities?: Ids
  languages?: Ids
  programs?: Ids
  in_person_or_virtual?: Ids
  accepting_new_patients?: boolean | null
  covid_testing_location?: boolean | null
  covid_vaccine_location?: boolean
  hospital_location_only?: boolean
  /** The state in which the member may be vaccinated. */
  state_code?: string
  /** Only providers with a free time before this day. */
  availability?: { id?: number | string, name: string, value: string }
  sort_by?: SortingChoice
  insurances?: InsuranceSelection[]
  self_pay?: boolean
  visit_for?: VisitForSelection
  patientAge?: number
  npis?: string[]
  /** Codes of facilities that were recommended instead of the one to be booked. */
  recommendedFacilityIds?: string[]
}

/** Limits that a page sets for all its searches. */
export interface SearchScope {
  doctorsOnly?: boolean
  clientProvidersOnly?: boolean
  isMyProviders?: boolean
  isRecordsFlow?: boolean
}

const filled = <Item>(list?: Item[] | null) => list?.length ? list : null

const KINDS = [emergencyCare, urgentCare, primaryCare]
/** Both searches only know the English names for kinds of care. */
export const careInEnglish = (text: string) => KINDS.find((care) => translate(care) !== care && isCalled(text, care)) ?? text
/** Translates a kind of care; other texts stay as they are. */
export const careInWords = (text = '') => KINDS.includes(text) ? translate(text) : text

/** The form as the platform's search takes it. */
export function searchRequest(form: SearchForm, scope: SearchScope, search?: string | null): DoctorSearchParams {
  const place = form.locationSelect?.id
  const hasPosition = place === MY_LOCATION_ID || place === CITY_STATE_ID
  const request: DoctorSearchParams = {
    search: search ? careInEnglish(search) : null,
    physician_data_only: scope.doctorsOnly,
    client_providers_only: scope.clientProvidersOnly,
    show_associated_providers: scope.isMyProviders || undefined,
    mrc_flow: scope.isRecordsFlow || undefined,
    practice_data_only: form.only_facility_data,
    accepting_new: form.accepting_new_patients || null,
    patients_pcp: form.isPCP,
    patients_favorite: form.isFavorite,
    distance: form.distance?.id,
    zipcode: place === ZIPCODE_ID ? form.zipcode || null : null,
    latitude: hasPosition ? form.latitude : null,
    longitude: hasPosition ? form.longitude : null,
    gender: form.gender?.[0] as string | undefined,
    condition: filled(form.conditions),
    facilities: filled(form.facilities),
    programs: filled(form.programs),
    treatment: filled(form.treatments),
    languages: filled(form.languages),
    in_person_or_virtual: filled(form.in_person_or_virtual),
    speciality: form.specialities?.filter(Boolean),
    covid_testing_location: form.covid_testing_location || undefined,
    covid_vaccine_location: form.covid_vaccine_location,
    hospital_location_only: form.hospital_location_only,
    state: form.state_code,
    insurances: form.insurances?.flatMap(({ id }) => id ?? []) ?? [],
    show_excluded_specialities: false,
    npis: form.npis,
    available_before: form.availability?.value,
    sort: form.sort_by?.value,
    patient_age: form.patientAge,
  }
  return Object.fromEntries(Object.entries(request).filter(([, value]) => value !== null && value !== undefined))
}

const LISTS = [
  'facilities', 'gender', 'in_person_or_virtual', 'languages', 'programs', 'specialities', 'treatments', 'conditions',
  'insurances',
] as const

/** Recognises urgent and emergency care by its name. */
export function urgencyOf(care: string): SearchForm {
  return isCalled(care, emergencyCare, EMERGENCY_IN_SERVICE) ? { isEmergencyCare: true } : isCalled(care, urgentCare) ? { isUrgentCare: true } : {}
}
/** Recognises urgent and emergency care in a search, by its kind of care or its text. */
export function urgencyIn({ isEmergencyCare, isUrgentCare, search, specialityName }: SearchForm) {
  const named = urgencyOf(String(search || specialityName))
  const isEmergency = !!(isEmergencyCare || named.isEmergencyCare)
  return { isEmergency, isUrgent: isEmergency || !!(isUrgentCare || named.isUrgentCare) }
}

const isZipcode = new RegExp(OV_CONSTANTS.regexPatterns.zipCode)
/** Drops lists and zip codes that a damaged link has broken. */
export const readableForm = <Form extends SearchForm>(form: Form) => Object.fromEntries(Object.entries(form)
  .filter(([name, value]) => name === 'zipcode' ? isZipcode.test(String(value))
    : Array.isArray(value) || !(LISTS as readonly string[]).includes(name))) as Form

/** Number of filters in use. The usual place doesn't count. */
export function countFilters(
  form: SearchForm, usual: { isMyProviders?: boolean, isLocated?: boolean, distance?: number },
): number {
  const lists = LISTS.filter((name) => name === 'specialities'
    ? !isVelmont() && (form.specialities?.length || (Array.isArray(form.specialityName) && form.specialityName.length)) : form[name]?.length)
  const place = form.locationSelect?.id
  const isUsualPlace = place === (usual.isLocated ? MY_LOCATION_ID : HOME_ADDRESS_ID)
  const hasOwnPlace = isVelmont() || !isUsualPlace
    || (!!form.distance && (usual.isMyProviders || form.distance.id !== usual.distance))
  return [
    form.isFavorite || form.isPCP, form.self_pay, form.accepting_new_patients, form.covid_testing_location,
    typeof form.patientAge === 'number', form.availability, form.sort_by?.id, place && hasOwnPlace,
  ].filter(Boolean).length + lists.length
}

/** Whether the search has no filters. The member's own age doesn't count. */
export function asksForAll({ locationSelect: _, patientAge, ...form }: SearchForm): boolean {
  const isForSelf = form.visit_for && !form.visit_for.dateOfBirth
  return !form.search && !form.distance && !countFilters({ ...form, patientAge: isForSelf ? undefined : patientAge }, {})
}
