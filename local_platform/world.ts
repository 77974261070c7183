// People and places that the samples of all areas share, and days relative to today.
import moment from 'moment-timezone'

/** The day `fromToday` days away, as "2026-12-23". Negative numbers give past days. */
export const day = (fromToday = 0) => moment().add(fromToday, 'days').format('YYYY-MM-DD')
/** The day `fromToday` days away, as "12/23/2026". */
export const shownDay = (fromToday = 0) => moment().add(fromToday, 'days').format('MM/DD/YYYY')
/** `fromToday` days away at this local time, as an ISO date and time. */
export const at = (fromToday: number, time = '09:00') => moment(`${day(fromToday)}T${time}`).toISOString()
/** The birthday of somebody who turned `years` old `daysAgo` days ago. */
export const born = (years: number, daysAgo = 100) => moment().subtract(daysAgo, 'days').subtract(years, 'years').format('YYYY-MM-DD')
/**
 * Counts completed years only, which makes it the reverse of `born`: `born(40)` gives a birthday
 * 40 years and 100 days ago, and `ageOf` turns that back into 40.
 */
export const ageOf = ({ date_of_birth }: { date_of_birth: string }) => moment().diff(date_of_birth, 'years')

/**
 * Both address lines are required. One without a suite or building has an empty string as its
 * second line. Latitude and longitude are decimal degrees, so places west of Greenwich have a
 * negative longitude.
 */
export interface Address {
  address_line_1: string
  address_line_2: string
  city: string
  state: string
  zipcode: string
  latitude: number
  longitude: number
}
export interface Place extends Address { id: number, name: string, phone: string }
/**
 * `npi` is text although it consists of digits; `physician` below derives it from `id`.
 */
export interface Physician {
  id: number
  npi: string
  first_name: string
  last_name: string
  specialities: string[]
  gender: 'Female' | 'Male'
  /** The first one is the physician's main practice. */
  practices: Place[]
}

/**
 * Splits the street at a comma with a space: "2401 4th Avenue South, Building A" fills both
 * address lines, and "480 Bay Street" leaves the second one empty. Only two parts are kept, so
 * text after a second comma would be lost.
 */
const inBirmingham = (street: string, zipcode: string, latitude: number, longitude: number): Address => {
  const [address_line_1 = '', address_line_2 = ''] = street.split(', ')
  return { address_line_1, address_line_2, city: 'Birmingham', state: 'AL', zipcode, latitude, longitude }
}
/**
 * Takes the last four digits as text, since a number would lose the leading zero: "0131" becomes
 * "+12055550131".
 */
const place = (id: number, name: string, phone: string, address: Address): Place => ({ id, name, phone: `+1205555${phone}`, ...address })

/** Where Ada lives, and most of the others. */
export const home = inBirmingham('12 Cedar Lane', '35203', 33.5112, -86.8021)

/** Known to the patient portal and to the identity service, and without an account here yet. */
export const newcomer = {
  first_name: 'Rosa', last_name: 'Plain', gender: 'F', date_of_birth: '1979-02-11', email: 'rosa.plain@sample.test',
  phone: '2025550171',
}

/**
 * The ids 31 to 43 are used once each, and the physicians, pharmacies, medicines and insurers
 * below have ranges of their own. `satisfies` checks the entries but keeps their keys, so a
 * misspelt key fails the type check. Physicians refer to these same objects: changing one while
 * the server runs changes it for everybody who practices there.
 */
export const practices = {
  laboratory: place(31, 'Southside Laboratory', '0131', inBirmingham('2401 4th Avenue South, Building A', '35233', 33.5139, -86.7917)),
  harborview: place(32, 'Harborview Family Practice', '0148', inBirmingham('1200 20th Street South', '35205', 33.5009, -86.7962)),
  harborviewFivePoints: place(33, 'Harborview at Five Points', '0163', inBirmingham('1914 11th Avenue South, Suite 300', '35205', 33.4998, -86.7958)),
  heartCenter: place(34, 'Bayside Heart Center', '0134', inBirmingham('480 Bay Street', '35203', 33.5207, -86.8096)),
  dermatology: place(35, 'Five Points Dermatology', '0135', inBirmingham('1919 11th Avenue South', '35205', 33.4995, -86.7955)),
  elmStreet: place(36, 'Elm Street Family Practice', '0136', inBirmingham('322 Elm Street', '35205', 33.5081, -86.7974)),
  redMountain: place(37, 'Red Mountain Community Health Center', '0137', inBirmingham('2010 Magnolia Avenue', '35205', 33.5023, -86.7921)),
  urgentCare: place(38, 'Bayside Urgent Care, Southside', '0186', inBirmingham('1450 20th Street South', '35205', 33.4976, -86.7972)),
  imaging: place(39, 'Southside Imaging', '0139', inBirmingham('77 Clairmont Avenue', '35222', 33.5203, -86.7712)),
  oldMill: place(40, 'Old Mill Clinic', '0140', inBirmingham('310 Oak Hill Road', '35209', 33.4718, -86.8008)),
  dental: place(41, 'Five Points Dental', '0141', inBirmingham('1031 20th Street South', '35205', 33.5024, -86.7966)),
  eyeClinic: place(42, 'Highland Eye Clinic', '0142', inBirmingham('2300 Highland Avenue', '35205', 33.5029, -86.7868)),
  hospital: place(43, 'Lakeview Medical Center', '0143', inBirmingham('800 Lakeshore Drive', '35209', 33.4632, -86.7905)),
} satisfies Record<string, Place>

/**
 * Keeps the first two words of `name`, so a double surname needs a hyphen, as in "Josephine
 * Albright-Castellanos". The places become `practices` in the order given. Within this function,
 * `at` means those places and hides the date function of the same name.
 */
const physician = (id: number, name: string, gender: Physician['gender'], specialities: string[], ...at: Place[]): Physician => {
  const [first_name = '', last_name = ''] = name.split(' ')
  // Adding the id to a ten-digit base gives each id a number of its own: 21 becomes "1204550021".
  return { id, npi: String(1_204_550_000 + id), first_name, last_name, gender, specialities, practices: at }
}

/**
 * Reads `practices` while the module loads, so it must stay below it. The order of the places
 * counts: Amir Rahimi works at three, and the heart center is his main practice because it comes
 * first.
 */
export const physicians = {
  ortiz: physician(21, 'Lena Ortiz', 'Female', ['Primary Care'], practices.harborview, practices.harborviewFivePoints),
  rahimi: physician(22, 'Amir Rahimi', 'Male', ['Cardiology'], practices.heartCenter, practices.harborview, practices.hospital),
  falk: physician(23, 'Ines Falk', 'Female', ['Dermatology'], practices.dermatology),
  tilley: physician(24, 'Marcus Tilley', 'Male', ['Primary Care', 'Sports Medicine'], practices.harborviewFivePoints),
  albright: physician(25, 'Josephine Albright-Castellanos', 'Female', ['Primary Care', 'Geriatric Medicine'], practices.elmStreet),
  nambiar: physician(26, 'Priya Nambiar', 'Female', ['Primary Care'], practices.redMountain),
  hale: physician(27, 'Owen Hale', 'Male', ['Primary Care', 'Internal Medicine'], practices.redMountain),
  whitcomb: physician(28, 'Ruth Whitcomb', 'Female', ['Primary Care', 'Pediatrics'], practices.elmStreet),
  whitaker: physician(29, 'Paul Whitaker', 'Male', ['Primary Care'], practices.harborview),
  sloan: physician(30, 'Greta Sloan', 'Female', ['Endocrinology'], practices.oldMill),
} satisfies Record<string, Physician>

/** Who looks after Ada; the first one is her primary care physician. */
export const careTeam: Physician[] = [physicians.ortiz, physicians.rahimi, physicians.falk]
/**
 * Asks for the two names only, so an object without the other fields of a physician fits too. Lena
 * Ortiz becomes "Dr. Lena Ortiz".
 */
export const shownName = ({ first_name, last_name }: Pick<Physician, 'first_name' | 'last_name'>) => `Dr. ${first_name} ${last_name}`

/**
 * Leaves out the second address line. The laboratory in Building A and the pharmacy in Building C
 * therefore both read "2401 4th Avenue South, Birmingham, AL 35233".
 */
export const shownAddress = ({ address_line_1, city, state, zipcode }: Address) => `${address_line_1}, ${city}, ${state} ${zipcode}`

/**
 * A list without keys, so code finds an entry by its id or position, and a new one is best added
 * at the end.
 */
export const pharmacies: Place[] = [
  place(51, 'Elm Street Pharmacy', '0151', inBirmingham('318 Elm Street, Suite 2', '35205', 33.5083, -86.7976)),
  place(52, 'Five Points Pharmacy', '0152', inBirmingham('1109 20th Street South', '35205', 33.5017, -86.7964)),
  place(53, 'Southside Community Health Center Pharmacy', '0153', inBirmingham('2401 4th Avenue South, Building C', '35233', 33.5141, -86.7915)),
  place(54, 'Harborview Pharmacy', '0154', inBirmingham('1200 20th Street South', '35205', 33.5007, -86.7963)),
]

/** Medicines that several areas name. Who takes them is in `medicineSamples.ts`. */
export const medicines = [
  { id: 61, name: 'Lisinopril', strength: '10 mg', directions: 'Take one tablet by mouth every morning.', rx: '4471902' },
  { id: 62, name: 'Metformin', strength: '500 mg', directions: 'Take one tablet twice a day, with meals.', rx: '4480137' },
  { id: 63, name: 'Vitamin D', strength: '1,000 IU', directions: 'Take one capsule a day.' },
]

/**
 * A slug can differ from its key: `linden` has "linden-valley". Look an insurer up by comparing
 * slugs, not by using the slug as a key.
 */
export const insurers = {
  orvia: { id: 71, name: 'Orvia Health Plans', slug: 'orvia' },
  corwen: { id: 72, name: 'Corwen Health', slug: 'corwen' },
  tarrow: { id: 73, name: 'Tarrow Mutual', slug: 'tarrow' },
  quenby: { id: 74, name: 'Quenby', slug: 'quenby' },
  linden: { id: 75, name: 'Linden Valley Health', slug: 'linden-valley' },
  southline: { id: 76, name: 'Southline Insurance', slug: 'southline' },
}

/** Ada's plan runs from July to June. */
export function planYear(yearsAgo = 0) {
  // Finds the latest July 1 that isn't after today. Going back six months first picks the right
  // year: from March 2026 it leads to September 2025, then January 1 and July 1, 2025. From August
  // 2026 it leads to July 1, 2026.
  const start = moment().subtract(6, 'months').startOf('year').add(6, 'months').subtract(yearsAgo, 'years')
  // `add` and `subtract` change `start` itself, so its own text must be made first. A start of
  // 2025-07-01 then moves on to 2026-07-01 and back one day, to 2026-06-30.
  return { start: start.format('YYYY-MM-DD'), end: start.add(1, 'year').subtract(1, 'day').format('YYYY-MM-DD') }
}
/**
 * Has no dates of its own; `planYear` supplies them. `payor` is the same object as in `insurers`.
 */
export const plan = { id: 5, plan_name: 'Orvia Choice PPO', payor: insurers.orvia, member_number: 'OV20418377' }
