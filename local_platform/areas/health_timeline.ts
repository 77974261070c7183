/*
 * Builds a member's medical history, newest first, and serves it in pages along with the
 * categories to filter by. A short list of sample events is repeated back in time, as often as the
 * member's extent says, and visits and completed assessments from other modules are added. Each
 * event is turned into the entry that is shown, but is kept beside it until the filters have run.
 * Nothing is stored here: the history is worked out anew for each request.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { MedicalHistoryPage } from '@/modules/my_health/myHealthService'
import type { MedicalHistoryItem } from '@/shared/records/medicalHistory'
import { clinicianWith } from '../careRecords'
import { extentOf } from '../members'
import { Refusal, wordFor } from '../platform'
import type { Asked, Handlers } from '../platform'
import { at, medicines, pharmacies, physicians, practices, shownName } from '../world'
import type { Place } from '../world'
import { assessmentsDone } from './quizzes'
import { visitsOf } from './records'

const PAGE = 25
/** The sample events repeat after this many days and claims, in step with the claims in `claimSamples.ts`. */
const ROUND = { days: 66, claims: 11 }
/**
 * The number of rounds for each extent. With 10 rounds the samples alone fill several pages.
 */
const ROUNDS = { none: 0, some: 1, full: 10 }
const LATEST_CLAIM = 900

type Category = keyof typeof OV_CONSTANTS.en.CLAIM_TYPE
/**
 * The place in this list is the category's id, both in the choices sent to the app and in the
 * filter that comes back, so the two must use the same order.
 */
const categories: Category[] = ['Medical', 'Pharmacy', 'Lab', 'Dental', 'Vision', 'Telemedicine', 'Assessment', 'Other']
const { CLAIM_TYPE } = OV_CONSTANTS.es

interface Event extends Partial<MedicalHistoryItem> {
  kind: Category
  /** Id of a physician. */
  by?: number
  /**
   * Gives the name, phone and address in the entry, and its id is what the `practice` filter is
   * compared with.
   */
  where?: Place
  /** Billed, and the member's share of it. */
  costs?: [billed: number, own: number]
}
interface Repeated extends Event { daysAgo: number }
/**
 * Claims are 6 days apart and their numbers go down with age: place 2 is claim 898, 13 days ago.
 * Eleven places make the 66 days of a round, so the pattern goes on without a break. One round
 * later the same event is claim 887, 79 days ago.
 */
const claim = (place: number, kind: Category, costs: Event['costs'], more: Partial<Event>): Repeated =>
  ({ daysAgo: 1 + place * 6, claim_id: LATEST_CLAIM - place, kind, costs, ...more })
const tablets = ({ name, strength }: typeof medicines[number], count: number) => ({
  description: `${name} ${strength}, ${count} tablets`, where: pharmacies[0],
})

const events: Repeated[] = [
  claim(0, 'Medical', [138, 25], {
    description: 'Follow-Up Visit', by: physicians.ortiz.id, where: practices.harborview,
    diagnoses: ['High blood pressure', 'Type 2 diabetes'],
    services: ['Office visit, 30 minutes'], treatment_plan: ['Check blood pressure at home, twice a week'],
    medications: ['Lisinopril 10 mg'], notes: ['Come back in three months.'],
  }),
  { daysAgo: 4, kind: 'Assessment', assessment: 'Nutrition Goals', assessment_id: 16 },
  claim(1, 'Pharmacy', [31, 8], tablets(medicines[1]!, 90)),
  claim(2, 'Medical', [5_486, 612.4], {
    description: 'Heart Checkup', by: physicians.rahimi.id, where: practices.heartCenter, diagnoses: ['High blood pressure'],
    services: ['Specialist visit', 'Echocardiogram with contrast', 'Electrocardiogram'],
    notes: ['No changes since last year.'],
  }),
  claim(3, 'Lab', [88, 0], {
    description: 'Blood Tests', where: practices.laboratory, services: ['Lipid panel', 'Hemoglobin A1c'],
  }),
  {
    daysAgo: 22, kind: 'Telemedicine', description: 'Video Visit for a Skin Rash', by: physicians.falk.id,
    where: practices.dermatology, diagnoses: ['Contact dermatitis'], medications: ['Hydrocortisone cream'],
    notes: ['Change the detergent.'],
  },
  claim(4, 'Pharmacy', [44, 12.4], tablets(medicines[0]!, 30)),
  claim(5, 'Dental', [200, 40], {
    description: 'Dental Cleaning', where: practices.dental, services: ['Cleaning and examination'],
  }),
  { daysAgo: 36, kind: 'Assessment', assessment: 'Medical History', assessment_id: 1 },
  claim(7, 'Vision', [110, 15], {
    description: 'Routine Eye Exam', where: practices.eyeClinic, diagnoses: ['Slight nearsightedness'],
  }),
  claim(8, 'Medical', [185, 50], {
    description: 'Skin Examination', by: physicians.falk.id, where: practices.dermatology,
    notes: ['Nothing to worry about.'],
  }),
  { daysAgo: 55, kind: 'Other', description: `Records Received From ${practices.heartCenter.name}` },
  { daysAgo: 60, kind: 'Medical', description: 'Blood Pressure Check', where: practices.harborview },
]

/**
 * Takes out the fields that only this module uses and spreads the rest over the defaults for id
 * and date. Amounts and a status are added only for events with a claim, and doctor details only
 * if there is a physician or a place.
 */
function entryOf(asked: Asked, happened: Event): MedicalHistoryItem {
  const { by, costs: [billed, own] = [0, 0], kind, where, ...event } = happened
  const doctor = clinicianWith(asked, by)
  return {
    id: 0, category: wordFor(asked, kind, CLAIM_TYPE), date: '', ...event, description: wordFor(asked, event.description ?? ''),
    assessment: event.assessment && wordFor(asked, event.assessment),
    // Numbers of claims have letters and leading zeros, and a visit may have several.
    ...!event.claim_id ? { claim_ids: null, claim_numbers: null } : {
      claim_ids: [event.claim_id], claim_numbers: [`00${event.claim_id}A`, ...by ? [`00${event.claim_id}B`] : []],
      billed_amount: billed, you_pay: own, we_pay: Math.round((billed - own) * 100) / 100, claim_status: wordFor(asked, 'Paid'),
    },
    ...(by ?? where) && {
      doctor_details: {
        name: doctor?.listed ? shownName(doctor.listed) : doctor?.full_name, practice: where?.name, phone_number: where?.phone ?? doctor?.phone,
        address: where && `${where.address_line_1}, ${where.city}, ${where.state} ${where.zipcode}`,
      },
    },
  }
}
/**
 * Ids count through the complete sample list, so they stay unique over the rounds: with 13 events,
 * the first one of round 1 gets 5014. Events without a claim stay without one.
 */
const inRound = (round: number) => ({ claim_id, daysAgo, ...event }: Repeated, place: number): Event => ({
  ...event, id: 5_001 + round * events.length + place, date: at(-daysAgo - round * ROUND.days), claim_id: claim_id && claim_id - round * ROUND.claims,
})
/** Visits and completed assessments, from their own lists. These assessments replace the sample ones of the latest round. */
const listedElsewhere = (asked: Asked): Event[] => [
  ...visitsOf(asked).filter(({ id }) => id).map(({ encounter_date: date, ...visit }): Event =>
    ({ ...visit, date, kind: visit.description.startsWith('Video') ? 'Telemedicine' : 'Medical' })),
  ...assessmentsDone(asked).map((done): Event => ({ ...done, kind: 'Assessment' })),
]
export function historyOf(asked: Asked) {
  // Dates are compared as text, so '9999' as the default lies after any date that starts with a
  // usual year.
  const { every, member, query: { from_date = '', physician, practice, to_date = '9999' } } = asked
  const wanted = every('category').map((id) => categories[Number(id)])
  // Round 0 is the latest, and its sample assessments are left out here.
  const rounds = Array.from({ length: ROUNDS[extentOf(member)] }, (_, round) =>
    events.map(inRound(round)).filter(({ kind }) => round || kind !== 'Assessment'))
  // The event has to stay beside its entry until the end: the entry's category may be translated,
  // and it no longer has the ids of physician and place that the filters need. Both limits of the
  // date range are included.
  return [...rounds.flat(), ...listedElsewhere(asked)].map((event) => ({ event, entry: entryOf(asked, event) }))
    .sort((one, other) => other.entry.date.localeCompare(one.entry.date))
    .filter(({ entry: { date }, event: { by, kind, where } }) => date >= from_date && date <= to_date
      && (!wanted.length || wanted.includes(kind))
      && (!physician || String(by) === physician) && (!practice || String(where?.id) === practice))
    .map(({ entry }) => entry)
}

export const healthTimeline: Handlers = {
  medical_history: {
    // `count` is the number of all entries that pass the filters, not of those on the page. Page 2
    // holds entries 26 to 50. An empty first page is a valid answer, but a later page without
    // entries is refused as not found.
    GET: (asked): MedicalHistoryPage => {
      const all = historyOf(asked)
      const page = Number(asked.query.page ?? 1)
      const medical_history = all.slice((page - 1) * PAGE, page * PAGE)
      if (page > 1 && !medical_history.length) throw new Refusal(OV_CONSTANTS.settings.NOT_FOUND)
      return { count: all.length, medical_history }
    },
  },
  medical_history_category_choices: {
    GET: (asked) => categories.map((category, index) => ({ id: index, display_text: wordFor(asked, category, CLAIM_TYPE) })),
  },
}
