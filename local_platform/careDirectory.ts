// Who offers care near the sample members, and when they are free. Both provider searches look here.
import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type { FilterChoice, Speciality, VaccineLocationSettings } from '@/shared/records/providerRecords'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import { home, insurers, physicians, plan, practices } from './world'
import type { Physician, Place } from './world'

const { FACILITY_ALIAS_PREFIX, MEMBER_DEFAULT_TIMEZONE, specialities: { emergencyCare, primaryCare, urgentCare } } = OV_CONSTANTS

/**
 * The id is the position in this list, from 1: Cardiology is 4, Orthopedics 8. A name put in the
 * middle would shift the ids after it, and the indexes used below would point at other
 * specialities. New names belong at the end.
 */
export const specialties: Speciality[] = [
  primaryCare, urgentCare, emergencyCare, 'Cardiology', 'Dermatology', 'Endocrinology', 'Obstetrics and Gynecology',
  'Orthopedics', 'Pediatrics', 'Psychiatry', 'Geriatric Medicine', 'Internal Medicine', 'Sports Medicine', 'Laboratory',
  'Imaging', 'Dentistry', 'Ophthalmology',
].map((name, index) => ({ id: index + 1, name }))
// A sub-speciality's id is its parent's id followed by a digit, as 4 gives 41 and 10 gives 101,
// which keeps it clear of the ids 1 to 17 above.
specialties[3]!.sub_specialities = [{ id: 41, name: 'Heart Rhythm' }, { id: 42, name: 'Heart Failure' }]
specialties[7]!.sub_specialities = [{ id: 81, name: 'Hand Surgery' }, { id: 82, name: 'Joint Replacement' }]
specialties[9]!.sub_specialities = [{ id: 101, name: 'Addiction Medicine' }, { id: 102, name: 'Family Therapy' }]
/**
 * Each speciality is followed by its own sub-specialities. This has to come after the assignments
 * above, as the list is built once, here.
 */
export const everySpeciality = specialties.flatMap((one) => [one, ...one.sub_specialities ?? []])
/**
 * The result has the order of `specialties`, not that of `names`. Unknown names drop out, and a
 * repeated name gives one entry.
 */
export const specialtiesNamed = (names: string[]) => specialties.filter(({ name }) => names.includes(name))

/**
 * The order counts: `accepted` leaves out whatever stands last, so a plan that providers should
 * take goes before the final one.
 */
export const plans: (Required<Pick<InsuranceSelection, 'id' | 'insurance_payor' | 'insurance_plan'>>)[] = [
  { id: 1, insurance_payor: insurers.orvia.name, insurance_plan: plan.plan_name },
  { id: 2, insurance_payor: insurers.corwen.name, insurance_plan: 'Corwen Gold' },
  { id: 3, insurance_payor: insurers.orvia.name, insurance_plan: 'Orvia Basic HMO' },
  { id: 4, insurance_payor: insurers.corwen.name, insurance_plan: 'Corwen Silver' },
  { id: 5, insurance_payor: insurers.tarrow.name, insurance_plan: 'Tarrow Basic' },
]
/** The plans that providers here take: all but the last. */
const accepted = plans.slice(0, -1).map(({ insurance_plan }) => insurance_plan)

/**
 * `insurances` holds plan names, not ids, and is compared with `Wanted.plans` as such.
 */
export interface SampleProvider extends Physician { languages: string[], insurances: string[] }
export interface SampleFacility extends Place {
  /**
   * `BHM` and the place's id, as made by `facility`. A branch has no code of its own.
   */
  code: string
  specialities: string[]
  insurances: string[]
  website?: string
  /** A second location of the same name. */
  branch?: Place
}

// People

const LANGUAGES = ['Spanish', 'German', 'Vietnamese']
const { hospital, ...offices } = practices
const { dermatology, elmStreet, harborview, heartCenter, oldMill, redMountain } = offices
/**
 * The position decides a person's id, and with it the languages, plans and free times. Add people
 * at the end, or everyone after the new entry changes.
 */
const others: [name: string, gender: Physician['gender'], speciality: string, place: Place][] = [
  ['Abel Norwood', 'Male', 'Cardiology', hospital], ['Bettina Kraus', 'Female', 'Orthopedics', hospital],
  ['Carlos Ibarra', 'Male', 'Orthopedics', hospital], ['Dorothea Finch', 'Female', 'Endocrinology', hospital],
  ['Elias Thorne', 'Male', 'Psychiatry', hospital], ['Fatima Rahal', 'Female', 'Obstetrics and Gynecology', hospital],
  ['Gideon Marsh', 'Male', 'Internal Medicine', hospital], ['Helene Voss', 'Female', 'Pediatrics', hospital],
  ['Ingrid Solberg', 'Female', 'Cardiology', hospital],
  ['Jonah Reyes', 'Male', primaryCare, harborview], ['Katrin Lowe', 'Female', primaryCare, elmStreet],
  ['Leon Castellan', 'Male', primaryCare, redMountain], ['Mira Patel', 'Female', primaryCare, redMountain],
  ['Nolan Brandt', 'Male', 'Dermatology', dermatology], ['Odile Tran', 'Female', 'Dermatology', dermatology],
  ['Pavel Horak', 'Male', 'Cardiology', heartCenter], ['Quinn Hathaway', 'Female', 'Cardiology', heartCenter],
  ['Rafael Duarte', 'Male', 'Endocrinology', oldMill], ['Sabine Keller', 'Female', 'Psychiatry', oldMill],
  ['Tobias Wren', 'Male', 'Pediatrics', elmStreet], ['Ursula Dietz', 'Female', 'Pediatrics', elmStreet],
  ['Viktor Sandoval', 'Male', 'Dentistry', offices.dental], ['Wilma Ashby', 'Female', 'Dentistry', offices.dental],
  ['Ximena Rojas', 'Female', 'Ophthalmology', offices.eyeClinic], ['Yusuf Karim', 'Male', 'Ophthalmology', offices.eyeClinic],
  ['Zelda Moreau', 'Female', 'Obstetrics and Gynecology', redMountain], ['Arthur Pell', 'Male', 'Sports Medicine', harborview],
  ['Bianca Storm', 'Female', 'Geriatric Medicine', oldMill], ['Conrad Fels', 'Male', 'Internal Medicine', elmStreet],
  ['Daria Novik', 'Female', 'Psychiatry', redMountain], ['Emil Hartmann', 'Male', 'Orthopedics', harborview],
]
/**
 * Languages and plans are spread by id, so they stay the same from run to run. Id 101 speaks
 * English and Vietnamese, since 101 % 3 is 2. Of the four accepted plans a provider lacks the one
 * where `id + at` divides by 4: for 101 that is the fourth, Corwen Silver, as 101 + 3 is 104.
 */
export const providers: SampleProvider[] = [
  ...Object.values(physicians), ...others.map(([name, gender, speciality, place], index): Physician => {
    // Names are cut at the space, so a third part would be lost.
    const [first_name = '', last_name = ''] = name.split(' ')
    // The first is 101 and the last 131, so the ids in `physicians` have to stay out of that
    // range.
    const id = 101 + index
    // Ten digits that end in the id: 101 gives 1204550101.
    const npi = String(1_204_550_000 + id)
    return { id, npi, first_name, last_name, gender, specialities: [speciality], practices: [place] }
  }),
].map((one) => ({
  ...one, languages: ['English', ...LANGUAGES.filter((_, at) => one.id % 3 === at)],
  insurances: accepted.filter((_, at) => (one.id + at) % 4),
}))

// Places

const near = (id: number, name: string, phone: string, address_line_1: string, latitude: number, longitude: number): Place =>
  ({ ...home, id, name, phone: `+1205555${phone}`, address_line_1, zipcode: '35209', latitude, longitude })
/**
 * Keyed by the names in `practices`. One that isn't listed here, such as `elmStreet`, counts as
 * primary care.
 */
const SPECIALITIES: Partial<Record<keyof typeof practices, string[]>> = {
  laboratory: ['Laboratory'], heartCenter: ['Cardiology'], dermatology: ['Dermatology'], urgentCare: [urgentCare],
  imaging: ['Imaging'], dental: ['Dentistry'], eyeClinic: ['Ophthalmology'], hospital: ['Internal Medicine', 'Orthopedics'],
}
/**
 * Takes every accepted plan, where a person lacks one. Nobody in this directory takes Tarrow
 * Basic, so a search for that plan comes back empty.
 */
const facility = (place: Place, specialities: string[], website?: string): SampleFacility =>
  ({ ...place, code: `BHM${place.id}`, specialities, insurances: accepted, website })
/**
 * The Lakeview branch, 57, is no entry of its own: it is found through 44, as one of that
 * facility's places. The three Homewood entries share a name but are separate facilities, with
 * their own codes and free times.
 */
export const facilities: SampleFacility[] = [
  ...Object.entries(practices).map(([key, place]) => facility(place, SPECIALITIES[key as keyof typeof practices] ?? [primaryCare],
    key === 'urgentCare' ? 'https://bayside.example/urgent-care' : undefined)),
  {
    ...facility(near(44, 'Lakeview Emergency Department', '0144', '800 Lakeshore Drive', 33.4634, -86.7903), [emergencyCare]),
    branch: near(57, 'Lakeview Emergency Department', '0157', '5295 Preserve Parkway', 33.3505, -86.8402),
  },
  facility(near(45, 'Homewood Urgent Care', '0145', '2900 18th Street South', 33.4795, -86.7913), [urgentCare],
    'https://homewood.example/reserve'),
  facility(near(55, 'Homewood Urgent Care', '0155', '1945 28th Avenue South', 33.4818, -86.7869), [urgentCare]),
  facility(near(56, 'Homewood Urgent Care', '0156', '195 Oxmoor Road', 33.4655, -86.8212), [urgentCare]),
  facility(near(46, 'Bayside Telehealth Urgent Care', '0146', '480 Bay Street', 33.5207, -86.8096), [urgentCare]),
  facility(near(47, 'Vestavia Urgent Care', '0147', '1480 Montgomery Highway', 33.4383, -86.7896), [urgentCare]),
  facility(near(48, 'Lakeview Vaccination Clinic', '0149', '3100 27th Street North', 33.5391, -86.8125), [primaryCare, 'Pediatrics']),
  facility(near(49, 'Railroad Park Vaccination Center', '0150', '1600 1st Avenue South', 33.5092, -86.8088), ['Internal Medicine']),
]
/** Places that offer vaccinations. Homewood (45) has nobody who gives them today. */
export const vaccinationSites: Record<number, VaccineLocationSettings & { isHospital?: boolean }> = {
  45: {}, 47: { fully_booked: true }, 48: { isHospital: true }, 49: { few_spots_left: true },
}
const isTesting = ({ specialities }: SampleFacility) => specialities.some((name) => [urgentCare, 'Laboratory'].includes(name))
export const isLab = ({ specialities }: SampleFacility) => specialities.includes('Laboratory')
export const aliasOf = ({ code }: SampleFacility) => FACILITY_ALIAS_PREFIX + code

// Free times

const HOURS = ['09:00', '09:30', '11:00', '13:30', '14:00', '15:15']
/** A time at the clinics that falls on the next day in UTC. */
const EVENING = '19:30'

/** Working days of three weeks. Every fifth day has one more time, in the evening. */
export function freeTimes(id: number): moment.Moment[] {
  // Counted from midnight in the clinics' time zone, so calls on the same day give the same times.
  // The id shifts the start by one to four days: 101 % 4 is 1, so provider 101 begins the day
  // after tomorrow at the earliest.
  const first = moment.tz(MEMBER_DEFAULT_TIMEZONE).startOf('day').add(1 + id % 4, 'days')
  // Any 21 days in a row hold 15 from Monday to Friday. The clone is needed because `add` changes
  // the moment it is called on.
  const days = Array.from({ length: 21 }, (_, at) => first.clone().add(at, 'days')).filter((day) => day.isoWeekday() < 6)
  return days.flatMap((day, at) => {
    // `at` counts working days, not calendar days. Days 2, 7 and 12 have all six hours and the
    // evening; the others drop none, one or two of the earliest, so day 5 begins at 11:00.
    const hours = at % 5 === 2 ? [...HOURS, EVENING] : HOURS.slice(at % 3)
    // Built from the clock time as text, so 09:00 stays 09:00 on either side of a change to or
    // from daylight saving time.
    return hours.map((hour) => moment.tz(`${day.format('YYYY-MM-DD')}T${hour}`, MEMBER_DEFAULT_TIMEZONE))
  })
}
/** Walk-in times every 15 minutes, beginning in half an hour. */
export function freeSpots({ name }: SampleFacility): moment.Moment[] {
  // Matches the site that `vaccinationSites` lists as fully booked. Without spots, `next` stays
  // undefined in `located`.
  if (name.startsWith('Vestavia')) return []
  const next = moment.tz(MEMBER_DEFAULT_TIMEZONE).add(30, 'minutes')
  // Rounds up to a quarter of an hour: at 10:07 the half hour gives 10:37, and so 10:45. A result
  // of 60 is fine, as moment carries it into the next hour.
  next.minutes(Math.ceil(next.minutes() / 15) * 15).startOf('minute')
  // From 19:00 on, the free times begin tomorrow, so that there are always several.
  if (next.hour() >= 19) next.add(1, 'day').hours(8).minutes(0)
  // Sixty steps reach 14 hours and 45 minutes ahead, and those outside 08:00 to 19:45 are dropped.
  // A start at 18:45 leaves five spots that evening and seven the next morning, until 09:30.
  return Array.from({ length: 60 }, (_, at) => next.clone().add(at * 15, 'minutes'))
    .filter((spot) => spot.hour() >= 8 && spot.hour() < 20)
}

// What members can filter by

/** Filter choices, each of which stands for a speciality. */
const leadingTo = (table: Record<string, string>) =>
  Object.entries(table).map(([name, speciality], at) => ({ id: at + 1, name, speciality }))
/**
 * The values have to be spelled as in `specialties`, because `search` compares them with the
 * specialities of providers and facilities.
 */
const conditions = leadingTo({
  'Asthma': primaryCare, 'Depression': 'Psychiatry', 'Diabetes': 'Endocrinology', 'Eczema': 'Dermatology',
  'High Blood Pressure': 'Cardiology', 'Knee Pain': 'Orthopedics',
})
const treatments = leadingTo({
  'Echocardiogram': 'Cardiology', 'Joint Replacement': 'Orthopedics', 'Skin Exam': 'Dermatology', 'Well-Child Visit': 'Pediatrics',
})
const programs = leadingTo({ 'Diabetes Care': 'Endocrinology', 'Heart Health': 'Cardiology' })
/**
 * Leaves out the speciality behind a choice, and the address of a place, so that only id and name
 * are offered.
 */
const choice = ({ id, name }: FilterChoice): FilterChoice => ({ id, name })
/**
 * Some ids are search values in themselves: a language's id is its name, and a gender's is the
 * first letter of `Physician['gender']`, which `search` compares.
 */
export const filterChoices = {
  facilities: [hospital, harborview, elmStreet, redMountain, heartCenter].map(choice),
  conditions: conditions.map(choice), treatments: treatments.map(choice), programs: programs.map(choice),
  languages: ['English', ...LANGUAGES].map((name) => ({ id: name, name })),
  gender: [{ id: 'F', name: 'Female' }, { id: 'M', name: 'Male' }],
  in_person_or_virtual: [{ id: 1, name: 'In Person' }, { id: 2, name: 'Virtual' }],
}

// The search

export interface Wanted {
  /**
   * Looked for, in any case of letters, in the name, the specialities and the names of the places.
   * Empty text matches everybody.
   */
  text?: string
  /** A provider has to match one name in each list. An empty list matches everybody. */
  specialities?: string[]
  /**
   * Conditions, treatments and programs are names from the tables above. They match through the
   * speciality they lead to, so Diabetes finds everyone in Endocrinology.
   */
  conditions?: string[]
  treatments?: string[]
  programs?: string[]
  languages?: string[]
  plans?: string[]
  practices?: number[]
  /**
   * `F` or `M`. Facilities have no gender, so either one leaves them out, as any language does.
   */
  gender?: string
  age?: number
  /** Has a free time before this day. */
  before?: string
  /**
   * Providers with an even id offer virtual visits. Facilities count as odd here and drop out.
   */
  virtual?: boolean
  /** Offers tests for COVID-19. */
  testing?: boolean
  /**
   * The sample home, if left out.
   */
  from?: { latitude: number, longitude: number }
  /** In miles. */
  distance?: number
  /**
   * A key of `ORDERS`. Anything else sorts by distance and then by name.
   */
  sort?: string
}
/**
 * Holds either a provider or a facility, never both. `places` runs from near to far, `miles`
 * belongs to the first of them, and `next` is the earliest free time, undefined where there is
 * none.
 */
export type Found = { miles: number, places: (Place & { miles: number })[], next?: moment.Moment } & (
  { provider: SampleProvider, facility?: undefined } | { facility: SampleFacility, provider?: undefined })

const EARTH = 3959
/**
 * Treats the ground as flat, which is close enough within a region. Degrees of longitude narrow
 * away from the equator, hence the cosine of the middle latitude. From Lakeview (44) to its branch
 * (57) it is about 7.8 miles south and 2.9 west, so 8.3 after rounding to tenths.
 */
function milesBetween(a: NonNullable<Wanted['from']>, b: Place) {
  const [latitude, longitude, otherLatitude, otherLongitude] =
    [a.latitude, a.longitude, b.latitude, b.longitude].map((degrees) => degrees * Math.PI / 180) as [number, number, number, number]
  const across = (otherLongitude - longitude) * Math.cos((latitude + otherLatitude) / 2)
  return Math.round(EARTH * Math.hypot(across, otherLatitude - latitude) * 10) / 10
}

/**
 * Both the text search and the sorting use this name, so "dr." matches every provider, and in
 * alphabetical order people stand together under D, by first name.
 */
export const nameOf = ({ facility, provider }: Pick<Found, 'facility' | 'provider'>) =>
  facility ? facility.name : `Dr. ${provider!.first_name} ${provider!.last_name}`

/**
 * People get the times of `freeTimes`, urgent care the walk-in spots, and other facilities none.
 * Both lists run forward in time, so the first entry is the earliest. An undefined `from` falls
 * back to home, which `everybody` relies on.
 */
function located(one: { provider: SampleProvider } | { facility: SampleFacility }, from = home): Found {
  const own = 'provider' in one ? one.provider.practices : [one.facility, one.facility.branch ?? []].flat()
  const places = own.map((place) => ({ ...place, miles: milesBetween(from, place) })).sort((a, b) => a.miles - b.miles)
  const times = 'provider' in one ? freeTimes(one.provider.id)
    : one.facility.specialities.includes(urgentCare) ? freeSpots(one.facility) : []
  return { ...one, places, miles: places[0]!.miles, next: times[0] } as Found
}
export const everybody = (from?: Wanted['from']): Found[] =>
  [...providers.map((provider) => located({ provider }, from as typeof home)),
    ...facilities.map((facility) => located({ facility }, from as typeof home))]

const byName = (a: Found, b: Found) => nameOf(a).localeCompare(nameOf(b))
/**
 * Moments compare as milliseconds, and whoever has no free time counts as infinitely late and
 * comes last.
 */
const ORDERS: Record<string, (a: Found, b: Found) => number> = {
  alphabetical: byName, availability: (a, b) => Number(a.next ?? Infinity) - Number(b.next ?? Infinity),
}
const ADULT = 18

export function search(wanted: Wanted): Found[] {
  const text = wanted.text?.toLowerCase() ?? ''
  // A missing or empty list sets no limit; otherwise one shared name is enough.
  const oneOf = (names: string[] | undefined, own: string[]) => !names?.length || names.some((name) => own.includes(name))
  // Turns chosen names into specialities. Names that aren't in the table drop out, and if none
  // remain, `oneOf` sets no limit.
  const named = (list: typeof conditions, names?: string[]) =>
    list.filter(({ name }) => names?.includes(name)).map(({ speciality }) => speciality)
  // Distances and free times are worked out anew for each search, since they depend on `from` and
  // on the present time. A result has to pass all conditions, and one that wasn't asked for lets
  // everybody through.
  return everybody(wanted.from).filter((found) => {
    const { facility, miles, next, places, provider } = found
    const { insurances, specialities } = facility ?? provider!
    // Matters only with an age. Someone with a single speciality has to be a pediatrician for a
    // patient under 18 and must not be one from 18 on. Facilities and people with several
    // specialities suit any age.
    const isForChildren = specialities.includes('Pediatrics')
    return [nameOf(found), ...specialities, ...places.map(({ name }) => name)].some((name) => name.toLowerCase().includes(text))
      && oneOf(wanted.specialities, specialities) && oneOf(wanted.plans, insurances)
      && oneOf(named(conditions, wanted.conditions), specialities)
      && oneOf(named(treatments, wanted.treatments), specialities)
      && oneOf(named(programs, wanted.programs), specialities)
      && oneOf(wanted.languages, provider?.languages ?? [])
      && (!wanted.practices?.length || places.some(({ id }) => wanted.practices!.includes(id)))
      && (!wanted.gender || provider?.gender[0] === wanted.gender)
      && (wanted.age === undefined || facility || specialities.length > 1 || isForChildren === wanted.age < ADULT)
      && (!wanted.before || !!next?.isBefore(wanted.before))
      && (!wanted.testing || (!!facility && isTesting(facility)))
      && (!wanted.virtual || (provider?.id ?? 1) % 2 === 0)
      && (!wanted.distance || miles <= wanted.distance)
  }).sort(ORDERS[wanted.sort ?? ''] ?? ((a, b) => a.miles - b.miles || byName(a, b)))
}
