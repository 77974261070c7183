/*
 * Builds the member's health summary and handles what is added to it, corrected in it or shared
 * from it. Sections without another home live in one object per member, which `recordsOf` fetches
 * and handlers change in place; the others are asked from their own areas on each request.
 * `sectionsOf` joins the two: it matches questionnaire entries with known records, turns ids of
 * doctors into names and applies the period of the query. A diagnosis that the member enters is
 * kept in two places under one id, in the list here and with its details in `detailsOf`, and both
 * must be written together.
 */
import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type { Choice } from '@/shared/records/choice'
import type {
  ClinicalSummary, ClinicalSummarySections, ClinicalSummaryShareRequest, RecordPhysician, ShareHistoryEntry, SummaryEncounter,
  SummaryImmunization, SummaryTreatment, SummaryVital,
} from '@/modules/my_health/clinical_summary/clinicalSummary'
import type {
  ImmunizationChoice, NewEncounter, NewImmunization, NewProcedure, NewVitals, PortalLaunch,
} from '@/modules/my_health/clinicalSummaryService'
import type { ImmunizationDose } from '@/modules/my_health/connected_health/dodirUPIService'
import type { MemberDiagnosis, MemberDiagnosisBody } from '@/modules/my_health/myHealthService'
import { physicianName } from '@/modules/my_health/clinical_summary/physicianName'
import { clinicianWith } from '../careRecords'
import { choices } from '../choices'
import { extentOf } from '../members'
import { refuse, Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { checkSharePassword } from '../secrets'
import { at, day, physicians, practices, shownName } from '../world'
import type { Physician } from '../world'
import { summaryAllergies } from './allergies'
import { correctVisits, dosesOf } from './appointments'
import { connectionsOf } from './connections'
import { diagnosisAges, summaryFamily } from './family_history'
import { documentAddress } from './files'
import { cardsOf, changeCard, keepCard } from './insurance'
import { careNeedsOf, summaryCareNeeds } from './journeys'
import { relationsFor } from './kinfold'
import { diagnosesTold, surgeriesTold } from './medical_questionnaire'
import { summaryMedicines } from './medicines'
import { insurancesOf } from './payors'

const { CLINICAL_SUMMARY_MAP, IMMUNIZATION_CATEGORY_COVID: COVID, settings: { BAD_REQUEST, NOT_FOUND } } = OV_CONSTANTS
/**
 * The lengths, 7 and 10, cut a date down to its month or day: '2009-08-14' becomes '2009-08' with
 * `MONTH`. This also makes dates with and without a time comparable.
 */
const [MONTH, DAY] = ['YYYY-MM'.length, 'YYYY-MM-DD'.length] as const

const byPhysician = ({ first_name, last_name }: Physician): RecordPhysician =>
  ({ user: { name_prefix: 'Dr.', first_name, last_name } })
/**
 * Looks the doctor up at the time of reading, so a changed name shows in older entries too. A
 * listed doctor is returned as `user`, one outside the list as `non_user` with a full name, and
 * without a match the entry simply has no physician.
 */
function physicianWith(asked: Asked, id?: number): RecordPhysician | undefined {
  const found = clinicianWith(asked, id)
  return found && (found.listed ? byPhysician(found.listed) : { non_user: { physician_name: found.full_name } })
}

// The summary

const fluShot: SummaryImmunization = {
  name: 'Influenza', category: 'Influenza', date: at(-436), provider_name: practices.harborview.name,
}

/** The health timeline already has the visits without an `id`, so it takes only the others from here. */
interface Visit extends Omit<SummaryEncounter, 'physician'> { id?: number, by?: number, notes?: string[], treatment_plan?: string[] }
/** Sections that no other area keeps. Providers are kept by id: members may rename their own later. */
type Kept = Pick<ClinicalSummarySections, 'care_plans' | 'diagnosis' | 'surgeries' | 'vitals'> & {
  /**
   * Visits that are added later need an `id`, or the health timeline will leave them out.
   */
  encounters: Visit[]
  immunizations: (SummaryImmunization & { by?: number })[]
  procedures: (Omit<SummaryTreatment, 'physician'> & { by?: number })[]
}
/**
 * A function rather than a constant, because handlers add to these arrays in place. Shared arrays
 * would show one member's entries to another.
 */
const nothing = (): Kept => ({
  care_plans: [], diagnosis: [], surgeries: [], procedures: [], encounters: [], vitals: [], immunizations: [],
})
/**
 * The keys are the values that `extentOf` can return here, and `recordsOf` picks the function by
 * them.
 */
const samples = {
  none: nothing,
  some: (): Kept => ({
    ...nothing(),
    encounters: [{ id: 85, description: 'Annual Physical', encounter_date: at(-190), by: physicians.ortiz.id }],
    immunizations: [fluShot],
    vitals: [{ date: at(-190), result: { name: 'Heart Rate', value: 74, unit: 'bpm' } }],
  }),
  // Some ids are tied to other code: the details of diagnosis 93 are in `detailsOf`, and care plan
  // 81 is the one with a document. Diagnosis 93 has no age because `diagnosesOf` works it out,
  // while 91 and 92 need theirs for the comparison with the questionnaire.
  full: (): Kept => ({
    care_plans: [
      { id: 81, date: at(-96), item: 'Living With Type 2 Diabetes', has_detail: true, mixpanel_name: 'Diabetes' },
      { id: 82, date: at(-210), item: 'Lower Your Blood Pressure', has_detail: true, mixpanel_name: 'Blood Pressure' },
      { id: 83, date: at(-400), item: 'Knee Exercises', has_detail: false, mixpanel_name: 'Knee' },
    ],
    diagnosis: [
      { id: 91, name: 'High Blood Pressure', diagnosis_age: 38, self_reported: false },
      { id: 92, name: 'Type 2 Diabetes', diagnosis_age: 41, self_reported: false },
      { id: 93, name: 'Migraine', self_reported: true },
    ],
    surgeries: [
      { type: 'Appendectomy', date: '2009-08-14', physician: { non_user: { physician_name: 'Dr. Edith Mayfield' } } },
      { type: 'Wisdom Tooth Removal', date: '2004-06-02' },
    ],
    procedures: [
      { type: 'Echocardiogram', date: at(9, '10:30'), by: physicians.rahimi.id },
      { type: 'Skin Biopsy', date: at(-133), by: physicians.falk.id },
      { type: 'Colonoscopy', date: at(-730) },
    ],
    encounters: [
      { description: 'Follow-Up Visit', encounter_date: at(-1), by: physicians.ortiz.id },
      { description: 'Heart Checkup', encounter_date: at(-13), by: physicians.rahimi.id },
      { description: 'Video Visit for a Skin Rash', encounter_date: at(-22), by: physicians.falk.id },
      { id: 84, description: 'Urgent Care Visit', encounter_date: at(-140) },
      { id: 85, description: 'Annual Physical', encounter_date: at(-190), by: physicians.ortiz.id },
    ],
    vitals: [
      { date: at(-1), result: { name: 'Blood Pressure', value: '128/82', unit: 'mmHg' } },
      { date: at(-1), result: { name: 'Heart Rate', value: 72, unit: 'bpm' } },
      { date: at(-1), result: { name: 'Temperature', value: 36.9, unit: 'Celsius' } },
      { date: at(-1), result: { name: 'BMI', value: 27.4, unit: 'kg/m<sup>2</sup>' } },
      { date: at(-190), result: { name: 'Height', value: 168, unit: 'cm' } },
      { result: { name: 'Weight', value: 171, unit: 'lbs' } },
    ],
    immunizations: [
      fluShot,
      {
        name: 'Hepatitis B', category: 'Hepatitis',
        multiple_practitioners: [
          { practitioner: shownName(physicians.whitcomb), date: at(-1_500) },
          { practitioner: shownName(physicians.ortiz), date: at(-1_320) },
        ],
      },
      { name: 'Tetanus and Diphtheria', category: 'Tetanus', date: at(-1_100), provider_name: practices.urgentCare.name },
    ],
  }),
}

/**
 * The sample is only the starting point. Later additions go straight into the returned object, so
 * callers rely on `own` returning the same one each time.
 */
const recordsOf = ({ member, platform }: Asked) => platform.own(member, 'records', samples[extentOf(member)])

/**
 * Gives out the kept array itself, not a copy, and `encounters_add` puts new visits into it
 * through this function.
 */
export const visitsOf = (asked: Asked) => recordsOf(asked).encounters

/** Returns the entries told in a questionnaire. A known record that says the same replaces its entry, as it has more details. */
function asTold<Entry>(known: Entry[], told: Entry[], isSame: (one: Entry, other: Entry) => boolean) {
  // A known record survives only if something told matches it; one that the questionnaire doesn't
  // mention drops out. `isSame` gets the known record first in both filters, which matters because
  // the comparison in `diagnosesOf` treats its two sides differently.
  const kept = known.filter((one) => told.some((other) => isSame(one, other)))
  // With A and B known, and A and C told, the result is C followed by the known A.
  return [...told.filter((one) => !kept.some((other) => isSame(other, one))), ...kept]
}
/**
 * The month is enough for a match, so a surgery told as '2009-08' replaces nothing but is itself
 * replaced by the record of '2009-08-14' if the type is the same.
 */
const surgeriesOf = (asked: Asked) => asTold(recordsOf(asked).surgeries, surgeriesTold(asked), (one, other) =>
  one.type === other.type && one.date.slice(0, MONTH) === other.date.slice(0, MONTH))
/**
 * Merges the questionnaire with the records. An entry of the member's own replaces a told one of
 * the same name whatever its age; another record has to agree on the age group as well.
 */
export function diagnosesOf(asked: Asked) {
  const details = detailsOf(asked)
  // The age isn't stored for the member's own entries but counted in full years from birth to the
  // date in the details, so it follows when that date is edited. Each such entry must have details
  // under its id, or reading the date fails.
  const known = recordsOf(asked).diagnosis.map((one) =>
    one.self_reported ? { ...one, diagnosis_age: moment(details[one.id]!.diagnosis_end_date).diff(asked.member.date_of_birth, 'years') } : one)
  // The questionnaire knows only age groups of ten years, so an exact age is turned into the text
  // of its group: 38 gives index 3 and 41 gives 4. From 80 on, all share the last index, 8. A
  // missing age would give no index at all, so records that aren't self-reported need one.
  const groupOf = (age: unknown) => diagnosisAges()[Math.min(Math.floor(Number(age) / 10), 8)]!.display_text
  // The member's own entries are counted among the told ones. Otherwise `asTold` would drop them
  // whenever the questionnaire doesn't mention the same diagnosis.
  return asTold(known, [...diagnosesTold(asked), ...known.filter(({ self_reported }) => self_reported)], (one, other) =>
    one.name === other.name && (one.self_reported || groupOf(one.diagnosis_age) === other.diagnosis_age))
}
/** All doses against COVID-19 are one entry, in its place by date. */
function immunizationsOf(asked: Asked): SummaryImmunization[] {
  // `by` is for internal use and is taken off every entry; where it is set, the name of the
  // provider takes its place.
  const others = recordsOf(asked).immunizations.map(({ by, ...one }) =>
    by ? { ...one, provider_name: physicianName(physicianWith(asked, by)) } : one)
  const doses = dosesOf(asked)
  // The last dose in the list decides where the joint entry goes, and gives the date if it is the
  // only one.
  const last = doses.at(-1)
  if (!last) return others
  // An entry without a date, or with the same date as the last dose, isn't later and so comes
  // after the vaccine.
  const isLater = ({ date }: SummaryImmunization) => !!date && date > last.date
  // With several doses the dates are inside `multiple_practitioners` and the entry has no `date`
  // of its own, so `within` keeps it for every period. Each empty location becomes null, which
  // keeps the list as long as that of the doses.
  return [...others.filter(isLater), {
    name: 'COVID-19 Vaccine', category: COVID, multiple_physician_locations: doses.map(({ physician_location }) => physician_location || null),
    ...doses.length > 1 ? { multiple_practitioners: doses.map(({ date, physician_location }) => ({ practitioner: physician_location ?? '', date })) }
      : { date: last.date },
  }, ...others.filter((one) => !isLater(one))]
}

/** Entries without a date belong to every period. */
function within<T extends object>(entries: T[], { from_date, to_date }: Record<string, string>): T[] {
  return entries.filter((entry) => {
    // Visits have `encounter_date`, other entries `date`; the first is used if present.
    const { date: own, encounter_date: date = own } = entry as { date?: string, encounter_date?: string }
    // The dates are compared as text, which works because they begin with year, month and day.
    // Both ends belong to the period, and an end that is absent or empty sets no limit.
    return !date || ((!from_date || date >= from_date) && (!to_date || date <= to_date))
  })
}

/**
 * Gathers all sections for the overview and for `fhir.HealthSummary`, so a change here reaches
 * both.
 */
function sectionsOf(asked: Asked): ClinicalSummarySections {
  const lists = recordsOf(asked)
  // These lists replace the kept ones of the same name further down. Visits are reduced to three
  // fields, so ids, notes and treatment plans stay out of the summary.
  const told = {
    surgeries: surgeriesOf(asked), diagnosis: diagnosesOf(asked), immunizations: immunizationsOf(asked), family_health_history: summaryFamily(asked),
    encounters: lists.encounters.map(({ by, description, encounter_date }) => ({ description, encounter_date, physician: physicianWith(asked, by) })),
    procedures: lists.procedures.map(({ by, ...one }) => ({ ...one, physician: physicianWith(asked, by) })),
  }
  // Vitals and care plans pass from `lists` as they are kept; everything else in it has been
  // replaced by `told`. Then each list is cut to the period.
  const shown = Object.fromEntries(
    Object.entries({ ...lists, ...told }).map(([name, entries]) => [name, within<object>(entries, asked.query)]),
  )
  // Care needs, medicines and allergies are added after the filter, so the period of the query
  // isn't applied to them here.
  return { ...shown as unknown as ClinicalSummarySections, ...summaryCareNeeds(asked), medications: summaryMedicines(asked), allergies: summaryAllergies(asked) }
}

/**
 * One accepted connection is enough, or one insurance that isn't archived and is marked as the
 * member's own or as a connection.
 */
const hasConnected = (asked: Asked) => connectionsOf(asked).some(({ list }) => list === 'accepted_connections')
  || insurancesOf(asked.platform, asked.member).some(({ archived, details }) => !archived && (details.isOwn || details.isConnection))

/**
 * The flags in `extra_data` come from the finished summary where possible, so they agree with the
 * lists sent beside them. Members with sample records count as connected without a look at their
 * connections.
 */
function overview(asked: Asked): ClinicalSummary {
  const { member } = asked
  const summary = sectionsOf(asked)
  return {
    summary, use_care_need_old_flow: member.organisation === 'tarrow',
    extra_data: {
      has_allergies: summary.allergies.length > 0, has_prescriptions: summary.medications.active_medications.length > 0,
      has_insurance_or_medical_connection: extentOf(member) !== 'none' || hasConnected(asked),
    },
    care_need_banner_content: member.portals === 'connected' || careNeedsOf(asked).some(({ is_verifying }) => is_verifying)
      ? 'It can take a few weeks until a visit shows here. What you have completed may stay in the list until then.' : '',
  }
}

// Adding to the health summary

function addVitals(asked: Asked, { date, results }: NewVitals) {
  // All results are checked before any is stored, so a refused request leaves nothing behind. 128
  // over 82 passes and 80 over 80 doesn't. Results without these two numbers pass too, as
  // comparisons with NaN are false.
  if (results.some(({ diastolic, systolic }) => Number(systolic) <= Number(diastolic))) {
    refuse({ non_field_errors: ['The first number of a blood pressure is the higher one.'] })
  }
  // Two numbers become one text, such as '128/82'; otherwise `value` is used. Spreading the
  // results into one `unshift` puts them before the older vitals and keeps their order.
  recordsOf(asked).vitals.unshift(...results.map(({ diastolic, name, systolic, unit, value }): SummaryVital =>
    ({ date, result: { name, unit, value: systolic ? `${String(systolic)}/${String(diastolic)}` : value } })))
}

const visits = [
  'Annual Physical', 'Follow-Up Visit', 'Sick Visit', 'Specialist Visit', 'Urgent Care Visit', 'Video Visit',
]
/**
 * The id follows the place in the list, so 'Colonoscopy' is 702, and a name put in the middle
 * moves all later ids. Kept procedures aren't affected, as they hold the name.
 */
const procedures = [
  'Allergy Test', 'Bone Density Scan', 'Colonoscopy', 'CT Scan', 'Echocardiogram', 'Endoscopy', 'Eye Exam',
  'Hearing Test', 'Mammogram', 'MRI Scan', 'Skin Biopsy', 'Sleep Study', 'Stress Test', 'Ultrasound', 'X-Ray',
].map((name, index) => ({ id: 700 + index, name: name.toUpperCase() }))

/**
 * The category decides where an immunization is kept: 1 goes to the doses, anything else to the
 * general records. The numbers have to match those of `get_immunization_categories`.
 */
const vaccines: (ImmunizationChoice & { category: number, name: string })[] = [
  ...[
    'Chickenpox', 'Hepatitis A', 'Hepatitis B', 'Influenza', 'Measles, Mumps, and Rubella', 'Pneumonia', 'Shingles',
    'Tetanus and Diphtheria',
  ].map((name, index) => ({ id: index + 1, name, category: 2 })),
  {
    id: 21, name: 'COVID-19, two doses', category: 1, vaccine_tracker_redirect_url: '/vaccine-tracker/',
    doses: [{ min_wait: 0, max_wait: 0 }, { min_wait: 21, max_wait: 42 }],
  },
  {
    id: 22, name: 'COVID-19, one dose', category: 1, vaccine_tracker_redirect_url: '/vaccine-tracker/',
    doses: [{ min_wait: 0, max_wait: 0 }],
  },
]
const arms = choices('Left Arm', 'Right Arm')

/**
 * Allows one dose a day. When a dose is edited, its id is in the request and it is skipped, since
 * it would otherwise clash with its own date.
 */
function checkDose(asked: Asked, date: unknown) {
  const isGiven = dosesOf(asked).some((one) => String(one.id) !== asked.ids[0] && one.date.slice(0, DAY) === String(date).slice(0, DAY))
  // Refuses without a message: the app has its own text for a second dose on the same day.
  if (isGiven) refuse({})
}

/** The photo of a vaccine card is kept in the wallet, and gone once it is removed there. */
const vaccineCard = ({ member, platform }: Asked, photo?: unknown, before?: ImmunizationDose['card']) => {
  // An empty object adds no `card` when spread or assigned, so an edit without a new photo keeps
  // the card that the dose had.
  if (!photo) return {}
  const front_image = String(photo)
  const known = cardsOf(platform, member).find(({ id }) => id === before?.id)
  // A new photo changes the card that belongs to the dose if it is still in the wallet; otherwise
  // a new card is made.
  const card = known ? changeCard(known, { front_image })
    : keepCard(platform, member, { name: 'Vaccine Card', card_type: 'Vaccine Card', front_image })
  // The dose keeps only the id of the card. `shownDoses` fetches the picture from the wallet when
  // it is needed, so there is no second copy to keep up to date.
  return { card: { id: card.id, front_image: null } }
}
const shownDoses = (asked: Asked) => {
  const cards = cardsOf(asked.platform, asked.member)
  // A dose whose card has been removed from the wallet, or that never had one, gets null.
  return dosesOf(asked).map((dose) => ({ ...dose, card: cards.find(({ id }) => id === dose.card?.id) ?? null }))
}

const statuses = choices('Active', 'In Remission', 'Resolved')
const severities = choices('Mild', 'Moderate', 'Severe')
const troubles = [
  'Arthritis', 'Bursitis', 'Fracture', 'Infection', 'Inflammation', 'Injury', 'Numbness', 'Pain', 'Sprain',
  'Stiffness', 'Swelling', 'Tumor',
]
const parts = [
  'Ankle', 'Back', 'Elbow', 'Finger', 'Foot', 'Forearm', 'Hand', 'Heel', 'Hip', 'Jaw', 'Knee', 'Lower Leg', 'Neck',
  'Rib', 'Shin', 'Shoulder', 'Spine', 'Thigh', 'Thumb', 'Toe', 'Upper Arm', 'Wrist',
]
/**
 * Combines 22 parts of the body with 12 troubles into 264 names and adds 22 others, 286 in all.
 * The ids are given after sorting, so 'Anemia' is 1 and 'Ankle Arthritis' 2, and a new name moves
 * the ids behind it. Entries store the name for that reason too: they stay valid when the list
 * grows.
 */
const diagnoses = [
  'Anemia', 'Anxiety', 'Asthma', 'Atrial Fibrillation', 'Celiac Disease', 'Depression', 'Eczema', 'Epilepsy',
  'Glaucoma', 'Gout', 'Hay Fever', 'High Blood Pressure', 'High Cholesterol', 'Hypothyroidism', 'Kidney Stones',
  'Migraine', 'Osteoporosis', 'Psoriasis', 'Sleep Apnea', 'Type 1 Diabetes', 'Type 2 Diabetes', 'Vertigo',
  ...parts.flatMap((part) => troubles.map((trouble) => `${part} ${trouble}`)),
].sort().map((name, index) => ({ id: index + 1, name }))

/** Details of the diagnoses that the member has entered. */
const detailsOf = ({ member, platform }: Asked) =>
  platform.own<Record<string, MemberDiagnosis>>(member, 'diagnoses', () => ({
    93: {
      status: 1, severity: 2, treatment: 'Rest in a dark room', diagnosis_end_date: '2013-09-20',
      diagnose_data: { name: 'Migraine' },
    },
  }))

function detailOf(asked: Asked) {
  // The details are found by the id in the address, so this works for the member's own diagnoses,
  // not for those that have no details, such as 91.
  const found = detailsOf(asked)[asked.ids[0]!]
  if (!found) throw new Refusal(NOT_FOUND)
  return found
}

/**
 * Reports the first problem only, in the order of the checks. All three fields are required for
 * edits as well, so an edit has to send them even if they haven't changed. The date is compared as
 * text, and today's is accepted.
 */
function checkDiagnosis({ diagnosis_end_date, severity, status }: Partial<MemberDiagnosisBody>) {
  if (!status) refuse({ status: ['Select a status.'] })
  if (!severity) refuse({ severity: ['Select a severity.'] })
  if (!diagnosis_end_date || diagnosis_end_date > day()) refuse({ diagnosis_end_date: ['Enter a date that has passed.'] })
}

/**
 * Takes the name rather than an id, because one caller looks it up in `diagnoses` and the other
 * receives it as text. Everything is checked before the first write.
 */
function addDiagnosis(asked: Asked, entered: Omit<MemberDiagnosisBody, 'diagnose'>, name?: string) {
  if (!name) return refuse({ diagnose: ['Choose a diagnosis.'] })
  checkDiagnosis(entered)
  // One id for both places: `diagnosesOf` uses the id in the list to find the details, and fails
  // without them.
  const id = asked.platform.newId()
  // `treatment` is optional for the member, so an empty text stands in unless one was entered.
  detailsOf(asked)[id] = { treatment: '', ...entered, diagnose_data: { name } }
  recordsOf(asked).diagnosis.unshift({ id, name, self_reported: true })
}

// Sharing the health summary

const sections = Object.entries({
  care_needs: 'Care Needs', care_plans: 'Care Plans', allergies: 'Allergies', diagnosis: 'Diagnoses',
  medications: 'Medications', surgeries: 'Surgeries', procedures: 'Procedures', encounters: 'Recent Encounters',
  vitals: 'Vitals', immunizations: 'Immunizations', family_health_history: 'Family Health History', labs: 'Labs',
}).map(([name, display_text]): Choice =>
  ({ id: CLINICAL_SUMMARY_MAP[name as keyof typeof CLINICAL_SUMMARY_MAP], display_text }))
/**
 * Makes a new entry for each member, as the history that holds it is kept for each of them.
 */
const withNora = (): ShareHistoryEntry =>
  ({ first_name: 'Nora', last_name: 'Fenwick', relationship: 'Sister', created_at: at(-33) })
const historyOf = ({ member, platform }: Asked) =>
  platform.own(member, 'summary shares', () => extentOf(member) === 'full' ? [withNora()] : [])

export const records: Handlers = {
  clinical_summary_overview: { GET: overview },
  care_plan_detail: {
    GET: (asked) => {
      // The id in the address is text, so the number is turned into text before the comparison.
      const plan = recordsOf(asked).care_plans.find(({ id }) => String(id) === asked.ids[0])
      if (!plan) throw new Refusal(BAD_REQUEST)
      return { name: plan.item, document: plan.id === 81 ? documentAddress(plan.item) : '' }
    },
  },
  medfusion_detail: {
    GET: ({ helper, member, origin, platform }): PortalLaunch => ({
      customer_uuid: 'orvia', user_uuid: member.name, user_access_token: platform.signIn(member, helper),
      url: `${origin}/mf-connect`, api_key: 'local',
    }),
  },

  encounter_visit_choices: { GET: () => visits.map((name) => ({ name })) },
  encounters_add: {
    POST: (asked) => {
      const { encounter_date, follow_up_instructions, patient_instructions, physician_id, visit_type } = asked.body as unknown as NewEncounter
      if (!physician_id) refuse({ physician_id: ['Choose a physician.'] })
      // The new `id` makes the visit eligible for the health timeline. Both instructions are
      // wrapped in lists because a visit can hold several notes and plans.
      visitsOf(asked).unshift({
        id: asked.platform.newId(), description: visit_type, encounter_date, by: physician_id,
        notes: [follow_up_instructions], treatment_plan: [patient_instructions],
      })
    },
  },
  procedure_type_ahead: {
    // Both sides are put in lower case, since the names are kept in capitals. Without a search
    // text the whole list is returned, as every name includes the empty text.
    GET: ({ query: { search_text = '' } }) =>
      procedures.filter(({ name }) => name.toLowerCase().includes(search_text.toLowerCase())),
  },
  add_procedure: {
    POST: (asked) => {
      const { physician, procedure_id, timestamp } = asked.body as unknown as NewProcedure
      const procedure = procedures.find(({ id }) => id === procedure_id)
      // The id must be one from the list because the record takes its name from there, not from
      // the request.
      if (!procedure) return refuse({ procedure_id: ['Choose a procedure from the list.'] })
      if (!physician) refuse({ physician: ['Choose a physician.'] })
      recordsOf(asked).procedures.unshift({ type: procedure.name, date: timestamp, by: physician })
    },
  },
  vitals_add: { POST: (asked) => { addVitals(asked, asked.body as unknown as NewVitals) } },
  plan_of_care_add: {
    POST: (asked) => {
      const { name } = asked.body as { name: string }
      recordsOf(asked).care_plans.unshift({
        id: asked.platform.newId(), date: new Date().toISOString(), item: name, has_detail: false, mixpanel_name: name,
      })
    },
  },

  immunization_choices: {
    // The two cases return different shapes. With `categories`, the vaccines of that one category
    // come with `name` and `doses`; without it they come with `display_text` and an address to go
    // on to, and category 1 is included only on request.
    GET: ({ query: { categories, include_categories } }): ImmunizationChoice[] => categories
      ? vaccines.filter(({ category }) => String(category) === categories).map(({ doses, id, name }) => ({ id, name, doses }))
      : vaccines.filter(({ category }) => category !== 1 || include_categories === 'true')
          .map(({ id, name, vaccine_tracker_redirect_url }) => ({ id, display_text: name, vaccine_tracker_redirect_url })),
  },
  arm_choices: { GET: () => arms },
  add_immunization: {
    POST: (asked) => {
      const { immunization, immunization_dates, physician, ...dose } = asked.body as unknown as NewImmunization
      const vaccine = vaccines.find(({ id }) => id === immunization)
      if (!vaccine) return refuse({ immunization: ['Choose an immunization.'] })
      // The limit is `day(1)` rather than `day()`, so a date one day ahead is still accepted. All
      // dates are checked before the first one is stored.
      const isFuture = immunization_dates.some((date) => date.slice(0, 10) > day(1))
      if (isFuture) refuse({ immunization_dates: ['Enter a date that has passed.'] })
      for (const date of immunization_dates) {
        if (vaccine.category === 1) {
          // Runs inside the loop so that it also sees the doses added in earlier rounds: the same
          // day twice in one request is refused at the second.
          checkDose(asked, date)
          // `arm` comes as an id and is kept as a number; if it is missing or empty, the `||`
          // turns NaN or 0 into null.
          dosesOf(asked).push({
            id: asked.platform.newId(), date, immunization: { immunization_id: immunization }, lot_number: dose.lot_number ?? '',
            arm: Number(dose.arm) || null, physician_location: dose.physician_location,
            reminder_needed_for_next_dose: !!dose.reminder_needed_for_next_dose, ...vaccineCard(asked, dose.front_image),
          })
        } else recordsOf(asked).immunizations.unshift({ name: vaccine.name, date, by: physician })
      }
    },
  },
  get_immunization_categories: { GET: () => [{ id: 1, name: COVID }, { id: 2, name: 'Other' }] },
  get_immunization_dates: { GET: (asked) => asked.query.categories === '1' ? shownDoses(asked) : [] },
  update_immunization: {
    PUT: (asked) => {
      const dose = dosesOf(asked).find(({ id }) => String(id) === asked.ids[0])
      if (!dose) throw new Refusal(BAD_REQUEST)
      // Comes before the assignment, so a date that is refused leaves the dose as it was.
      checkDose(asked, asked.body.date)
      // The photo is taken out so that it goes to the wallet instead of into the dose, and the id
      // of the vaccine is put into the nested form that doses use.
      const { front_image, immunization, ...changes } = asked.body
      Object.assign(dose, changes, { immunization: { immunization_id: immunization } }, vaccineCard(asked, front_image, dose.card))
      // Has to follow the assignment, since the visits are to be brought in line with the dose as
      // it is now.
      correctVisits(asked)
    },
  },

  hld_add_choices: { GET: () => ({ status_choices: statuses, severity_choices: severities }) },
  search_hld: { GET: () => diagnoses },
  member_hld_add: {
    POST: (asked) => {
      const { diagnose, ...entered } = asked.body as unknown as MemberDiagnosisBody
      addDiagnosis(asked, entered, diagnoses.find(({ id }) => id === diagnose)?.name)
    },
  },
  member_hld_edit: {
    GET: detailOf,
    PUT: (asked) => {
      // Checked before anything is assigned, so a refused edit changes nothing.
      checkDiagnosis(asked.body)
      Object.assign(detailOf(asked), asked.body)
    },
  },

  clinical_summary_section_choices: { GET: () => sections },
  clinical_summary_share_history: { GET: historyOf },
  clinical_summary_share: {
    GET: ({ ids }) => {
      if (ids[0] !== '1') throw new Refusal(BAD_REQUEST, { detail: 'This link has run out.' })
      return { first_name: 'Ada', last_name: 'Fenwick' }
    },
    POST: (asked) => {
      const { email, first_name, last_name, relationship } = asked.body as unknown as ClinicalSummaryShareRequest
      if (!email.includes('@')) refuse({ email: ['Enter a valid email address.'] })
      // A summary for the member's own use is returned as a file at once and leaves no entry in
      // the history.
      if (relationship === 'Self') return { file_url: documentAddress('Health Summary') }
      // The request has the id of the relationship, the history its text. An unknown id gives an
      // empty text, and the latest share comes first.
      historyOf(asked).unshift({
        first_name, last_name, created_at: new Date().toISOString(),
        relationship: relationsFor(asked).find(({ id }) => id === relationship)?.display_text ?? '',
      })
    },
  },
  clinical_summary_share_access: {
    POST: ({ body }) => {
      // Must come first, so that the address of the document is returned only after the password
      // has been checked.
      checkSharePassword(body.clinical_summary_share_password)
      return { clinical_summary_pdf: documentAddress('Health Summary of Ada Fenwick') }
    },
  },

  // The health summary from the service that newer clients use
  'fhir.HealthSummary': {
    POST: (asked) => {
      const { allergies, diagnosis, immunizations, vitals } = sectionsOf(asked)
      return { summary: { allergies, diagnosis, immunizations, vitals } }
    },
  },
  'fhir.AddVitals': {
    POST: (asked) => {
      const { input: results } = asked.body.variables as { input: (NewVitals['results'][0] & { date: string })[] }
      // The list must have at least one result, as its date is used for all of them; dates in the
      // other results are ignored.
      addVitals(asked, { date: results[0]!.date, results })
    },
  },
  'fhir.AddDiagnosis': {
    POST: (asked) => {
      const { input } = asked.body.variables as { input: Omit<MemberDiagnosisBody, 'diagnose'> & { diagnose: string } }
      addDiagnosis(asked, input, input.diagnose)
    },
  },
}
