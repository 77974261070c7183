/*
 * Holds the people, places and choices that several samples share. Lists with translated words are
 * computed, and the two cards use getters for them, so translate runs when a value is read and not
 * at import. Dates are worked out once, when the module loads. Several exports build on others or
 * share objects, so a change to one can reach the next.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'

// Persons and places that several samples show. None of them exists.
const { LOCATION_CONSTANTS: { CITY_STATE_ID, ZIPCODE_ID }, SOMEONE_ELSE } = OV_CONSTANTS

export const specialities = computed(() => [
  { id: 1, name: translate('Cardiology') }, { id: 2, name: translate('Dermatology') },
  { id: 3, name: translate('Family Medicine') }, { id: 4, name: translate('Pediatrics') },
])
/**
 * Two doctors have the same name on purpose of the data: ids 3 and 4 differ in their lines,
 * 'Dermatology' at 'Elm Street Clinic' against 'Family Medicine' at 'Northgate Hospital'. Use the
 * id, not the name, to tell them apart.
 */
export const doctors = computed(() => [
  { id: 1, full_name: 'Hannah Ivers', speciality: translate('Family Medicine'), facility: 'Cardinal Family Practice' },
  { id: 2, full_name: 'Tomas Kettle', speciality: translate('Cardiology'), facility: 'Northgate Hospital' },
  { id: 3, full_name: 'Ruth Olander', speciality: translate('Dermatology'), facility: 'Elm Street Clinic' },
  { id: 4, full_name: 'Ruth Olander', speciality: translate('Family Medicine'), facility: 'Northgate Hospital' },
].map((doctor) => ({ ...doctor, lines: [doctor.speciality, doctor.facility] })))

/**
 * The id is the distance itself: 5 becomes id 5 with the text '5 miles' in English.
 */
export const radii = computed(() => [5, 10, 25, 50].map((id) => ({ id, display_text: `${id} ${translate('miles')}` })))
export const locations = computed(() => [
  { id: CITY_STATE_ID, display_text: translate('City and state') },
  { id: ZIPCODE_ID, display_text: translate('Zip Code') },
])
export const states = [{ value: 'ID', displayText: 'Idaho' }, { value: 'OR', displayText: 'Oregon' }]

/**
 * Loaded on a Monday at 9:00, 'Today' holds Tuesday at 9:00 and 'This week' holds Tuesday of the
 * following week at 9:00.
 */
export const times = [
  { id: 0, name: 'Today', value: moment().add(1, 'day') }, { id: 1, name: 'This week', value: moment().add(8, 'days') },
]
export const visitors = computed(() => [
  { id: 'ada', display_text: 'Ada Fenwick' }, { id: SOMEONE_ELSE, display_text: translate('Someone else') },
])
export const insurances = [
  { id: 1, insurance_payor: 'Corwen Health', insurance_plan: 'Corwen Gold' },
  { id: 2, insurance_payor: 'Corwen Health', insurance_plan: 'Corwen Silver' },
  { id: 3, insurance_payor: 'Tarrow Mutual', insurance_plan: 'Tarrow Basic' },
]

/**
 * Shared by both cards below: it is the provider's first location and the facility's address. The
 * provider's second location is a shallow copy with another name and distance.
 */
const practice = {
  name: 'Cardinal Family Practice', address_line_1: '410 Elm Street', city: 'Boise', state: 'ID', zipcode: '83702',
  latitude: 43.61, longitude: -116.2, distance: 2, scheduling_phone_numbers: ['2085550142'],
}
export const provider = reactive({
  get desg() { return translate('Family Medicine') },
  name: 'Hannah Ivers', isPrimaryCare: true, favorite: true, distance: 2, canBookCall: true,
  ratingData: { average_rating: 4.5, review_count: 28 }, nextAvailableAppointment: moment().add(3, 'days').toISOString(),
  practiceLocations: [practice, { ...practice, name: 'Cardinal at North End', distance: 5 }],
} satisfies ProviderCardDetails)
export const facility = reactive({
  // A getter survives inside reactive, so each read translates afresh; a plain property would keep
  // the text from import.
  get desg() { return translate('Urgent Care') },
  get operationTime() { return [{ day: translate('Monday'), time: '8:00 a.m. - 8:00 p.m.' }] },
  name: 'Elm Street Urgent Care', isUrgentCare: true, distance: 3, isBookableOnline: true, address: practice, phone: '2085550177',
  nextAvailableAppointment: moment().add(1, 'hour').toISOString(), canBookAppointment: true,
  canBookUrgentCareAppointment: true, parkingInfo: 'Free behind the building.',
} satisfies ProviderCardDetails)
export const facilities = computed((): ProviderCardDetails[] => {
  // Spreading the facility runs its getters and copies their results, so desg is an ordinary value
  // here and can be replaced.
  const hospital = { ...facility, name: 'Northgate Hospital', desg: translate('Hospital'), isUrgentCare: false, isBookableOnline: false }
  // Builds on the hospital, not on the facility, and so inherits that it is neither urgent care
  // nor bookable online.
  const emergency = { ...hospital, name: 'Northgate Emergency Care', desg: translate('Emergency Care'), isEmergencyCare: true }
  return [hospital, emergency, facility]
})

/**
 * The encoding is needed because a bare # in a data address starts the fragment, which would cut
 * the picture off at its first colour.
 */
export const photo = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 320"><path fill="#a9def1" d="M0 0h320v320H0z"/>'
  + '<circle cx="232" cy="96" r="40" fill="#fcb35f"/>'
  + '<path fill="#00765e" d="M0 220 110 110 230 230l40-40 50 50v80H0z"/></svg>')}`

/**
 * The flags are optional, and each relative below sets a different one, so a list of them shows
 * four states side by side.
 */
export interface SampleRelative {
  name: string
  pending?: boolean
  transfer?: boolean
  manage?: boolean
  selected?: boolean
}
export const relatives: SampleRelative[] = [
  { name: 'Alma Marsh', selected: true }, { name: 'Cleo Marsh', pending: true }, { name: 'Theo Marsh', transfer: true },
  { name: 'Nora Marsh', manage: true },
]
