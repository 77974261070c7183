/*
 * Supplies the sample platform with a medicine catalogue and with the medicines that each sample
 * member starts with. The catalogue grows out of a small table of drugs plus generated names: a
 * name leads to its dosages, and a dosage id leads back to its dosage and on to pictures. The
 * cabinet takes its products from the same table, so names and strengths have to agree in both
 * places. The catalogue is built once, when the module loads, while cabinets are put together anew
 * on each call.
 */
import type {
  LatestFill, MedicationCategory, MemberPharmaceutical, Pharmaceutical, SplSection,
} from '@/modules/medications_pharmacies/medicineRecords'
import { pictureAddress } from './areas/files'
import { hundreds } from './hundreds'
import type { SampleMember } from './members'
import { day, medicines, pharmacies, physicians } from './world'
import type { Physician } from './world'

/**
 * The order matters as well as the ids: other code here picks entries by position, with 0 for
 * prescriptions and 2 for vitamins.
 */
export const categories: MedicationCategory[] = [
  { id: 1, display_text: 'Prescription' }, { id: 2, display_text: 'Over-the-counter' }, { id: 3, display_text: 'Vitamins' },
]

/** A tablet drawn in its colour; long ones are capsules. */
const pill = (colour: string, isLong = false) => `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120"><rect width="120" height="120" fill="#f4f6f6"/><rect x="${isLong ? 18 : 32}" y="${isLong ? 44 : 32}" width="${isLong ? 84 : 56}" height="${isLong ? 32 : 56}" rx="28" fill="${colour}" stroke="#0002" stroke-width="2"/><path d="M60 ${isLong ? 46 : 36}v${isLong ? 28 : 48}" stroke="#0002" stroke-width="2"/></svg>`)}`

/**
 * The storage section has no title, so whatever shows these sections has to cope with one that
 * lacks it. Contents are HTML, with a list and a table among them.
 */
const label = (name: string): SplSection[] => [
  { id: 'indications', title: 'INDICATIONS AND USAGE', content: `<p>${name} is prescribed by your doctor. Take it only for what it was prescribed for.</p>` },
  { id: 'dosage', title: 'DOSAGE AND ADMINISTRATION', content: '<ul><li>Swallow it whole, with a glass of water.</li><li>If you miss a dose, take the next one at its usual time. Never take two at once.</li></ul>' },
  { id: 'warnings', title: 'WARNINGS AND PRECAUTIONS', content: '<p>Call your doctor if you feel dizzy, have a rash, or have trouble breathing.</p><table><tr><th>Together with</th><th>Ask first</th></tr><tr><td>Pain relievers</td><td>Yes</td></tr></table>' },
  { id: 'storage', content: '<p>Keep it at room temperature, away from children.</p>' },
]

// Drugs

type Line = [type: number, name: string, generic: string, strengths: string, colour: string]
/**
 * A row's position determines its dosage ids, so a row put in the middle shifts the ids of all
 * rows after it. Add new ones at the end: `samples` has the id 780 written out, which is row 8
 * (700 + 8 * 10).
 */
const lines: Line[] = [
  [1, 'Lisinopril', 'lisinopril', '5 mg, 10 mg, 20 mg', '#f3b7a1'], [1, 'Metformin', 'metformin hydrochloride', '500 mg, 850 mg', '#fff'],
  [1, 'Alendronate', 'alendronate sodium', '35 mg, 70 mg', '#fff'], [1, 'Furosemide', 'furosemide', '20 mg, 40 mg', '#fdf3c4'],
  [1, 'Amoxicillin', 'amoxicillin', '250 mg, 500 mg', '#f0a6b8'], [1, 'Atorvastatin', 'atorvastatin calcium', '10 mg, 20 mg, 40 mg', '#fff'],
  [1, 'Amlodipine and Atorvastatin', 'amlodipine besylate, atorvastatin calcium', '5 mg', '#cfe3f5'],
  [1, 'Ezetimibe and Atorvastatin', 'ezetimibe, atorvastatin calcium', '10 mg', '#fff'],
  [1, 'Hydrochlorothiazide and Triamterene', 'hydrochlorothiazide, triamterene', '25 mg', '#fde59a'],
  [1, 'Lorazepam', 'lorazepam', '.5 mg, 1 mg', '#fff'],
  [2, 'Ibuprofen', 'ibuprofen', '200 mg', '#c96f4a'], [2, 'Acetaminophen', 'acetaminophen', '325 mg, 500 mg', '#fff'],
  [2, 'Loratadine', 'loratadine', '10 mg', '#fff'],
  [3, 'Vitamin D', 'cholecalciferol', '1,000 IU, 2,000 IU', '#f7d774'], [3, 'Vitamin B12', 'cyanocobalamin', '500 mcg', '#e58a94'],
]
/**
 * Generated names aren't in `lines`, so they fall back to the first category, as does a missing
 * name.
 */
export const categoryOf = (name?: string) => categories.find(({ id }) => id === lines.find(([, one]) => one === name)?.[0]) ?? categories[0]!
/**
 * Ten by ten syllables and twelve endings give 1,200 names. The ending changes fastest: Babadipine
 * is at 0, Babafloxacin at 1 and Bacedipine at 12. Ids are derived from these positions, so a
 * change to either list renumbers the generated dosages.
 */
const SYLLABLES = ['ba', 'ce', 'do', 'fi', 'lu', 'mo', 'ne', 'pra', 'ri', 'so']
const ENDINGS = ['dipine', 'floxacin', 'mab', 'nib', 'olol', 'oxetine', 'prazole', 'sartan', 'statin', 'tidine', 'vir', 'zepam']
/** Made-up names, so that the category is as long as a real one. */
const manyNames = SYLLABLES.flatMap((first) => SYLLABLES.flatMap((second) => ENDINGS.map((ending) => first + second + ending)))
  .map((name) => name[0]!.toUpperCase() + name.slice(1))

/**
 * Type 1 gets the generated names too, 1,210 in all. Sorting works on the new array, so the order
 * of `lines`, on which the ids depend, stays as it is.
 */
export const namesOf = (type: number) => [
  ...lines.filter(([of]) => of === type).map(([, name]) => name), ...type === 1 ? manyNames : [],
].sort().map((name) => ({ id: name, display_text: name }))

/**
 * Gives one entry per strength, with consecutive ids. Metformin is row 1, so its 500 mg gets 710
 * and its 850 mg gets 711. A name outside `lines` gets a single 10 mg dosage without picture,
 * label image or sections.
 */
export function dosagesOf(name: string): Pharmaceutical[] {
  const place = lines.findIndex(([, one]) => one === name)
  const [, , generic_name, strengths, colour] = lines[place] ?? [1, name, name.toLowerCase(), '10 mg', '#fff']
  // Rows are ten ids apart, which leaves room for ten strengths in each. Generated names count
  // from 9000, well above the table's ids; a name in neither list ends up at 8999, since `indexOf`
  // gives -1.
  const first = place < 0 ? 9000 + manyNames.indexOf(name) : 700 + place * 10
  // Splits at a comma and space before a number, so the comma within a number survives: "1,000 IU,
  // 2,000 IU" becomes "1,000 IU" and "2,000 IU".
  return strengths.split(/, (?=[\d.]+[, ]?\d* ?\w)/).map((text, index) => {
    const [strength = '', strength_measure] = text.split(' ')
    return {
      id: first + index, name, generic_name, strength, strength_measure, ndc_code: `${first + index}-0410-01`, has_generic_available: place % 2 === 0,
      ...place >= 0 ? { pill_image: pill(colour, index > 0), label_image: pictureAddress(`${name} ${text}`), spl: label(name) } : {},
    }
  })
}
/**
 * Has to stay below `pill`, `label`, `lines` and `manyNames`, because it runs `dosagesOf` right
 * away. `flatMap` also passes an index and the array, so a second parameter of `dosagesOf` would
 * receive the index.
 */
const everyDosage = [...lines.map(([, name]) => name), ...manyNames].flatMap(dosagesOf)
/**
 * Compares as text, so 750 and "750" find the same dosage. An unknown id gives undefined.
 */
export const dosage = (id: unknown) => everyDosage.find((one) => String(one.id) === String(id))

/** Pictures to choose from for a dosage: three for Atorvastatin, otherwise one or none. */
export function productsOf(id: unknown): Pharmaceutical[] {
  const one = dosage(id)
  if (!one?.pill_image) return []
  // The first picture keeps the dosage's own id and the others get a suffix: 750, "750-1" and
  // "750-2".
  return one.name === 'Atorvastatin'
    ? ['#fff', '#cfe3f5', '#f7d774'].map((colour, index) => ({ ...one, id: index ? `${one.id}-${index}` : one.id, pill_image: pill(colour, true) }))
    : [one]
}

// What the members take

/** Prescribers are kept by id in `by`: members may rename their own providers later. */
export interface KeptMedicine extends Omit<MemberPharmaceutical, 'historical_prescription_fills' | 'physician'> {
  by?: number
  /**
   * `samples` lists the latest fill first. Each fill has its own prescriber, who may differ from
   * the one of the medicine.
   */
  fills?: { by?: number, date: string, pharmacy?: LatestFill['pharmacy'] }[]
}
/**
 * The strength must be written just as in `lines`, such as "70 mg". The assertion hides a mismatch
 * from the type checker, and the medicine would then have an undefined product.
 */
const product = (name: string, strength: string) => dosagesOf(name).find((one) => `${one.strength} ${one.strength_measure}` === strength)!
/**
 * `getDay` counts from Sunday as 0, hence the order of the codes.
 */
const today = () => (['SU', 'MO', 'TU', 'WE', 'TH', 'FR', 'SA'] as const)[new Date().getDay()]!
/**
 * Copies the pharmacy with the first two characters of its phone number cut off; the shared entry
 * keeps the full number.
 */
const at = (index: number) => ({ ...pharmacies[index]!, phone: pharmacies[index]!.phone.slice(2) })

function samples(): KeptMedicine[] {
  // Taken by position, so the first three entries of `medicines` must stay in this order.
  const [lisinopril, metformin, vitaminD] = medicines as [typeof medicines[0], typeof medicines[0], typeof medicines[0]]
  const known = ({ directions, id, name, rx, strength }: typeof medicines[0]) => ({
    id, pharmaceutical: product(name, strength), medication_type: categories[0]!, rx_id: rx, instructions_for_use: directions,
  })
  // Days are offsets passed on to `day`, negative for the past, in spite of the name `ago`.
  const refills = (by: Physician, from: number, ...days: number[]) =>
    days.map((ago) => ({ by: by.id, pharmacy: { name: pharmacies[from]!.name }, date: day(ago) }))
  // Next refill dates follow from fill date plus supply: filled at -25 with 30 days' supply gives
  // 5, and -28 with 28 gives today. Keep them in step when changing one. The `Set` for Furosemide
  // adds today to its weekdays without listing it twice, so that its reminder falls on the current
  // day whenever the data is built.
  return [
    {
      ...known(lisinopril), quantity: 30, prescribed_date: day(-162), nick_name: 'Blood pressure', by: physicians.ortiz.id,
      prescription_fill: { date: day(-25), refills_remaining: 2, next_refill_date: day(5), days_supply: 30, prescription_number: lisinopril.rx, pharmacy: at(0) },
      fills: refills(physicians.ortiz, 0, -25, -58, -91), is_time_to_refill: true,
      alert: { frequency: 3, interval: 1, day_time: ['08:00'], medication_alert: true, refill_alert: true },
    }, {
      ...known(metformin), quantity: 90, prescribed_date: day(-73), by: physicians.ortiz.id,
      prescription_fill: { date: day(-7), refills_remaining: 5, next_refill_date: day(83), days_supply: 90, prescription_number: metformin.rx, self_reported: true, pharmacy: at(0) },
      fills: refills(physicians.ortiz, 0, -7, -73),
      alert: { frequency: 3, interval: 1, day_time: ['07:30', '19:00'], medication_alert: true, refill_alert: false },
    }, {
      id: vitaminD.id, medication_type: categories[2]!, instructions_for_use: vitaminD.directions,
      pharmaceutical: { id: 0, name: vitaminD.name, strength: '1,000', strength_measure: 'IU' },
    }, {
      id: 64, pharmaceutical: product('Alendronate', '70 mg'), medication_type: categories[0]!, quantity: 28, rx_id: '4469315',
      instructions_for_use: 'Take one tablet once a week, before breakfast. Stay upright for 30 minutes.', prescribed_date: day(-112),
      by: physicians.albright.id,
      prescription_fill: { date: day(-28), refills_remaining: 0, next_refill_date: day(), days_supply: 28, prescription_number: '4469315', self_reported: true, pharmacy: at(1) },
      fills: refills(physicians.albright, 1, -28, -56),
      alert: { frequency: 3, interval: 7, day_time: ['07:00'], medication_alert: true, refill_alert: true },
    }, {
      id: 65, pharmaceutical: product('Furosemide', '20 mg'), medication_type: categories[0]!, quantity: 30, rx_id: '4485520',
      instructions_for_use: 'Take one tablet in the morning.', prescribed_date: day(-40), by: physicians.sloan.id,
      prescription_fill: { date: day(-40), refills_remaining: 3, next_refill_date: day(20), days_supply: 60, prescription_number: '4485520', pharmacy: at(3) },
      alert: { frequency: 2, week_days: [...new Set(['MO', 'WE', 'FR', today()] as const)], day_time: ['09:00'], medication_alert: true, refill_alert: true },
    }, {
      id: 66, pharmaceutical: product('Amoxicillin', '500 mg'), medication_type: categories[0]!, is_historical: true, rx_id: '4419650',
      instructions_for_use: 'Take one capsule three times a day for 10 days.', prescribed_date: day(-296), by: physicians.tilley.id,
      prescription_fill: { date: day(-296), refills_remaining: 0, next_refill_date: day(-286), pharmacy: at(0) },
    }, {
      id: 67, pharmaceutical: { id: 780, name: 'Hydrochlorothiazide and Triamterene', strength: '25', strength_measure: 'mg', has_generic_available: true },
      medication_type: categories[0]!, is_historical: true, rx_id: '4302218', prescribed_date: day(-688), prescription_fill: { date: day(-583) },
    },
  ]
}

/**
 * Names repeat after 144 medicines, but ids and prescription numbers go on counting. The first 100
 * are current and the rest historical; the first nine have reminders. `index % 4` needs at least
 * four pharmacies.
 */
const many = () => hundreds((index): KeptMedicine => ({
  id: 1_000 + index, pharmaceutical: dosagesOf(manyNames[index % 144]!)[0]!, medication_type: categories[0]!, quantity: 30,
  is_historical: index >= 100, rx_id: String(4_500_000 + index), prescribed_date: day(-index), by: physicians.ortiz.id,
  prescription_fill: { date: day(-index), refills_remaining: index % 4, next_refill_date: day(30 - index), days_supply: 30, pharmacy: at(index % 4) },
  ...index < 9 && { alert: { frequency: 3, interval: 1, day_time: ['08:00', '13:00', '20:00'], medication_alert: true, refill_alert: false } },
}))

/** The medicines at the start, and whether the member has said that they take none. */
export function cabinetOf({ hasHundreds, medicines: extent }: SampleMember): { medicines: KeptMedicine[], takesNone: boolean } {
  if (hasHundreds) return { medicines: many(), takesNone: false }
  // Both give an empty cabinet; `takesNone` tells a member who said so from one whose medicines
  // aren't known.
  if (extent === 'unknown' || extent === 'none') return { medicines: [], takesNone: extent === 'none' }
  const all = samples()
  // Without an extent, members get the second and third sample, Metformin and Vitamin D, so the
  // order in `samples` decides what most of them take.
  return { medicines: extent === 'all' ? all : all.slice(1, 3), takesNone: false }
}
