/*
 * Runs a member's medicine cabinet: searching, adding and changing medicines, reminders and doses,
 * refills, and sample prices. Nearly everything starts from `cabinet`, whose medicines are changed
 * in place, and `shown` turns a kept medicine into the form the app receives. Adding and updating
 * share `save`, which passes reminders on to `remind` and refill data to `keepFill`; `refill` ends
 * in `keepFill` too, so the next refill date is worked out in one place. Answers to doses are kept
 * apart from the medicines, under a key of medicine id and time, and `dosesOn` joins the two.
 */
import moment from 'moment-timezone'
import { DoseStatus, strengthOf } from '@/modules/medications_pharmacies/medicineRecords'
import type {
  DoseStatusAnswer, DrugPriceComparison, FillDetails, FormularyDrug, LatestFill, MedicationAlert, MedicationAlertSubmission,
  MemberPharmaceutical, PendingRefill, PlanPharmacyChoices, PrescriptionSearchResult, PrescriptionSubmission, ReminderEvent,
  Reminders, RtpbcPricing,
} from '@/modules/medications_pharmacies/medicineRecords'
import type { Pharmacy } from '@/modules/medications_pharmacies/pharmaciesService'
import type { ClinicalSummarySections, SummaryMedication } from '@/modules/my_health/clinical_summary/clinicalSummary'
import { clinicianWith } from '../careRecords'
import { cabinetOf, categories, categoryOf, dosage, dosagesOf, namesOf, productsOf } from '../medicineSamples'
import type { KeptMedicine } from '../medicineSamples'
import { isSpanish, Refusal, wordFor } from '../platform'
import type { Asked, Handlers } from '../platform'
import { day } from '../world'
import { QUESTIONNAIRES } from './journeys'
import { pharmacyWith } from './pharmacies'

const DAYS = { SU: 'Sunday', MO: 'Monday', TU: 'Tuesday', WE: 'Wednesday', TH: 'Thursday', FR: 'Friday', SA: 'Saturday' }
/**
 * The order of `DAYS` matters: `isDue` reads `CODES[date.day()]`, and moment counts from Sunday as
 * 0, so 1 must give 'MO'.
 */
const CODES = Object.keys(DAYS)
const SPANISH = {
  'Over-the-counter': 'Sin receta', 'Vitamins': 'Vitaminas', 'Every': 'Cada', 'Every day': 'Todos los días', 'days': 'días', 'at': 'a las',
}
const ON_WEEKDAYS = 2

const refused = (fields: Record<string, unknown>) => new Refusal(400, { data: fields })
export const cabinet = ({ member, platform }: Asked) => platform.own(member, 'medicines', () => cabinetOf(member))
export const currentMedicines = (asked: Asked) => cabinet(asked).medicines.filter(({ is_historical }) => !is_historical)

/**
 * The id comes from the URL unless the caller passes one, as `refill` does from its body. Text
 * that isn't a number becomes NaN, equals no id and so ends in the 404.
 */
function medicineOf(asked: Asked, id: unknown = asked.ids[0]) {
  const medicine = cabinet(asked).medicines.find((one) => one.id === Number(id))
  if (!medicine) throw new Refusal(404, { detail: 'Not found.' })
  return medicine
}

// Reminders

const spoken = (time: string) => moment(time, 'HH:mm').format('h:mm A')
/**
 * Puts a reminder into words: interval 1 with the times 08:00 and 20:00 gives 'Every day at 8:00
 * AM, 8:00 PM', and interval 3 starts with 'Every 3 days'.
 */
function inWords(asked: Asked, { day_time, frequency, interval, week_days }: MedicationAlert) {
  const say = (text: string) => wordFor(asked, text, SPANISH)
  const names = week_days?.map((code) => say(DAYS[code])).join(', ')
  // Spanish writes the names of weekdays in lower case, even though the single words start with a
  // capital.
  const days = frequency === ON_WEEKDAYS ? `${say('Every')} ${isSpanish(asked) ? names?.toLowerCase() : names}`
    : interval === 1 ? say('Every day') : `${say('Every')} ${interval} ${say('days')}`
  return `${days} ${say('at')} ${day_time?.map(spoken).join(', ')}`
}
/**
 * Builds a new object and leaves the kept medicine alone. `by` and `fills` are taken out because
 * the app gets them in another form, as `physician` and `historical_prescription_fills`.
 */
function shown(asked: Asked, { by, fills, ...medicine }: KeptMedicine): MemberPharmaceutical {
  const { alert, prescription_fill: latest } = medicine
  const physician = clinicianWith(asked, by)
  return {
    ...medicine, alert: alert && { ...alert, alert_info_text: inWords(asked, alert) },
    physician: physician && { id: physician.id, user: { full_name: physician.full_name, phone: physician.phone } },
    // Without refills left, the app says so instead of "time to refill".
    is_time_to_refill: isDueForRefill(medicine) && latest?.refills_remaining !== 0,
    historical_prescription_fills: fills?.map(({ by, ...fill }) => ({ ...fill, physician_name: clinicianWith(asked, by)?.full_name })),
  }
}

/** The day on which each medicine's reminder was set up: there are no doses before. */
const remindedSince = ({ member, platform }: Asked) => platform.own<Record<number, string>>(member, 'reminded since', () => ({}))
function remind(asked: Asked, medicine: KeptMedicine, alert: MedicationAlertSubmission) {
  const { day_time, frequency, instructions_for_use, interval, medication_alert, refill_alert, repeat_days } = alert
  // Also reached through `save` when a medicine is added with a reminder. There the refusal comes
  // before the medicine joins the cabinet, so nothing is added.
  if (!frequency || !day_time.length) throw refused({ day_time: ['Choose a time.'] })
  // Must run before `medicine.alert` is set below. Changing an existing reminder keeps its first
  // day, while one that was removed and set up again starts from today.
  if (!medicine.alert) remindedSince(asked)[medicine.id] = day()
  medicine.instructions_for_use = instructions_for_use
  medicine.alert = { day_time, frequency, interval, medication_alert, refill_alert, week_days: repeat_days ?? [] }
}

/**
 * On weekdays the day's code decides; otherwise days are counted from today, not from the day of
 * setup. With interval 3 a dose is due today and 3 or 6 days away in either direction, but not 4.
 * A missing interval counts as 1, which means daily.
 */
const isDue = ({ frequency, interval, week_days }: MedicationAlert, date: moment.Moment) => frequency === ON_WEEKDAYS
  ? !!week_days?.includes(CODES[date.day()] as 'MO') : date.diff(moment().startOf('day'), 'days') % (interval || 1) === 0

type Answered = Partial<Pick<ReminderEvent, 'status' | 'snooze_time'>>
/**
 * The key is the medicine id, a space and the dose's time with seconds. `dosesOn` and `answerDose`
 * build the same key, so a change of format has to be made in all three places, or answers are no
 * longer found.
 */
const answers = ({ member, platform }: Asked) => platform.own<Record<string, Answered>>(member, 'doses', () => ({
  [`61 ${day()}T08:00:00`]: { status: DoseStatus.Taken },
  [`62 ${day()}T07:30:00`]: { status: DoseStatus.Missed },
  [`64 ${day()}T07:00:00`]: { status: DoseStatus.Skip },
  [`65 ${day()}T09:00:00`]: { status: DoseStatus.Snooze, snooze_time: '09:30:00' },
}))
const allowedAfter = (status: DoseStatus) => [
  DoseStatus.Taken, DoseStatus.Missed, DoseStatus.NotYetTaken, DoseStatus.Skip, DoseStatus.Snooze,
].filter((one) => one !== status)

/**
 * Lists the doses of one day, grouped by time. Medicines that were moved to the historical ones
 * are left out even if they still have a reminder.
 */
function dosesOn(asked: Asked): Reminders {
  const date = moment(asked.query.from_datetime)
  const key = date.format('YYYY-MM-DD')
  const reminded = cabinet(asked).medicines.filter(({ alert, is_historical }) => alert && !is_historical)
  const times: Record<string, ReminderEvent[]> = {}
  for (const { alert, id, instructions_for_use, pharmaceutical, pill_image } of reminded) {
    // ISO days sort correctly as text. A medicine without a recorded setup day compares with ''
    // and is therefore shown for any past day.
    if (!isDue(alert!, date) || key < (remindedSince(asked)[id] ?? '')) continue
    for (const time of alert!.day_time!) {
      const event_datetime = `${key}T${time}:00`
      // Without an answer, doses of earlier days count as taken, and those of today or later as
      // not yet taken.
      const past = date.isBefore(moment(), 'day') ? DoseStatus.Taken : DoseStatus.NotYetTaken
      const { snooze_time, status = past } = answers(asked)[`${id} ${event_datetime}`] ?? {}
      ;(times[`${time}:00`] ??= []).push({
        event_id: id, event_datetime, status, allowed_status: allowedAfter(status), snooze_time, instructions_for_use,
        pharmaceutical_name: pharmaceutical.name, pharmaceutical_generic_name: pharmaceutical.generic_name,
        pharmaceutical_strength: pharmaceutical.strength, pharmaceutical_strength_measure: pharmaceutical.strength_measure,
        pill_image: pill_image ?? pharmaceutical.pill_image,
      })
    }
  }
  // Events are keyed by day, then by time. `is_reminder_setup` looks at all reminders, so it stays
  // true on a day without doses.
  return { events: Object.keys(times).length ? { [key]: times } : {}, is_reminder_setup: reminded.length > 0 }
}

function answerDose(asked: Asked): DoseStatusAnswer {
  const id = Number(asked.ids[0])
  const { event_datetime, status } = asked.body as { event_datetime: string, status: DoseStatus }
  // Compares text of unequal length on purpose: a dose of today begins with today's date and is
  // longer, so it isn't smaller and can be snoozed. One of an earlier day is refused.
  if (status === DoseStatus.Snooze && event_datetime < moment().format('YYYY-MM-DD')) {
    throw refused({ status: ['This dose can no longer be snoozed.'] })
  }
  const later = status === DoseStatus.Snooze ? moment().add(30, 'minutes') : undefined
  // Replaces the whole entry, so any other answer also clears an earlier snooze. A snooze at 9:10
  // is kept as '09:40:00', while the reply below gives the same moment with its date.
  answers(asked)[`${id} ${event_datetime}`] = { status, snooze_time: later?.format('HH:mm:ss') }
  // Skipping a dose of medicine 61 also names a questionnaire, which the app can offer next.
  return {
    status, allowed_status: allowedAfter(status), snooze_time: later?.format('YYYY-MM-DDTHH:mm:ss'),
    ...status === DoseStatus.Skip && id === 61 ? { questionnaire_identity: QUESTIONNAIRES.skippedDose, recurring_event_detail_id: 610 } : {},
  }
}

// The cabinet

function search(asked: Asked): PrescriptionSearchResult {
  const { medicines, takesNone } = cabinet(asked)
  const { end_date, pharmaceutical, pharmacy, start_date } = asked.query
  // All given filters must match, and an empty one is ignored. A medicine without a prescription
  // date drops out as soon as either date is set.
  const found = medicines.filter(({ pharmaceutical: drug, prescribed_date, prescription_fill }) =>
    (!pharmacy || String(prescription_fill?.pharmacy?.id) === pharmacy) && (!pharmaceutical || drug.name === pharmaceutical)
    && (!start_date || (prescribed_date ?? '') >= start_date) && (!end_date || (!!prescribed_date && prescribed_date <= end_date)))
  // `has_prescriptions` has three values: true with a current medicine, false if the member said
  // they take none, and null if neither is known. It looks at the whole cabinet, so a search
  // without results doesn't make it seem empty.
  return {
    prescriptions: found.filter(({ is_historical }) => !is_historical).map((one) => shown(asked, one)),
    historical_prescriptions: found.filter(({ is_historical }) => is_historical).map((one) => shown(asked, one)),
    has_prescriptions: medicines.some(({ is_historical }) => !is_historical) || (takesNone ? false : null),
  }
}

export function summaryMedicines(asked: Asked): ClinicalSummarySections['medications'] {
  // Only the first category counts as 'prescription'; medicines of the others, or without a type,
  // become 'otc'.
  const told = ({ by, id, instructions_for_use: frequency, medication_type, pharmaceutical: drug }: KeptMedicine): SummaryMedication => ({
    id, category: medication_type?.id === categories[0]!.id ? 'prescription' : 'otc', frequency, prescribed_by: clinicianWith(asked, by)?.full_name,
    pharmaceutical: {
      name: drug.name, strength: String(drug.strength ?? ''), strength_measure: drug.strength_measure,
      has_generic_available: drug.has_generic_available, generic_name: drug.generic_name,
    },
  })
  return {
    active_medications: currentMedicines(asked).map(told),
    historical_medications: cabinet(asked).medicines.filter(({ is_historical }) => is_historical).map(told),
  }
}

/**
 * Writes the submitted form into a medicine, either an existing one or the bare one that `add` has
 * just made.
 */
function save(asked: Asked, medicine: KeptMedicine) {
  const body = asked.body as unknown as PrescriptionSubmission
  // The part before the first dash is the dosage id. If it leads to no drug, an existing medicine
  // keeps the one it has, but a new one is refused below.
  const drug = dosage(String(body.pharmaceutical).split('-')[0])
  if (body.rx_id === '0') throw refused({ rx_id: ['This RX# is not a valid one.'] })
  if (!drug && !medicine.pharmaceutical) throw refused({ pharmaceutical: ['Choose a dosage.'] })
  // Both checks come first, so a refusal by them leaves the medicine as it was. Without a new
  // picture the old one stays.
  Object.assign(medicine, {
    pharmaceutical: drug ?? medicine.pharmaceutical, rx_id: body.rx_id, prescribed_date: body.prescribed_date, nick_name: body.nick_name,
    by: clinicianWith(asked, body.physician)?.id,
    pill_image: body.pill_image ? `data:image/jpeg;base64,${body.pill_image}` : medicine.pill_image,
  })
  if (body.alert) remind(asked, medicine, body.alert)
  // Later parts win: submitted values replace the old ones, and the pharmacy comes last because
  // the form sends only its id, which is looked up here.
  keepFill(medicine, { ...medicine.prescription_fill, ...body.prescription_fill, pharmacy: pharmacyWith(asked.platform, body.pharmacy) })
}

function add(asked: Asked) {
  const own = cabinet(asked)
  const wanted = dosage(String(asked.body.pharmaceutical).split('-')[0])
  // Compares names, not dosages, so a second strength of a current medicine is refused too.
  // Historical medicines don't stand in the way.
  const known = currentMedicines(asked).find(({ pharmaceutical }) => pharmaceutical.name === wanted?.name)
  if (known) {
    // Refusals hold only texts, so the id is one, too.
    throw refused({ pharmaceutical_already_exists: [{ member_pharmaceutical_id: String(known.id), pharmaceutical_name: known.pharmaceutical.name }] })
  }
  // The cast hides that there is no `pharmaceutical` yet. `save` fills it in, and refuses if no
  // dosage was found.
  const medicine = {
    id: asked.platform.newId(), medication_type: categoryOf(wanted?.name), prescription_fill: { self_reported: true },
  } as KeptMedicine
  // Comes before `push`, so that a refused form leaves no half-filled medicine behind.
  save(asked, medicine)
  own.medicines.push(medicine)
  own.takesNone = false
}

// Refills

const isDueForRefill = ({ is_time_to_refill, prescription_fill: fill }: KeptMedicine) =>
  is_time_to_refill || (!!fill?.next_refill_date && fill.next_refill_date <= day())

/**
 * The filter works on kept medicines, and `shown` then sets the flag anew. A medicine with 0
 * refills remaining therefore stays in the list, but with `timeToRefill` false.
 */
const pending = (asked: Asked): PendingRefill[] => currentMedicines(asked).filter(isDueForRefill).map((one) => shown(asked, one))
  .map(({ id, instructions_for_use, is_time_to_refill, pharmaceutical, pill_image }) => ({
    id, pharmaceutical, instructions_for_use, timeToRefill: is_time_to_refill, image: pill_image ?? pharmaceutical.pill_image,
    savings: id === 61 ? 'Up to $9 at Five Points Pharmacy' : null,
  }))

/** Keeps the latest refill. The next one is due after `days_supply`. */
function keepFill(medicine: KeptMedicine, fill: LatestFill) {
  const { date, days_supply } = fill
  // Compares with the old fill, so it must run before that is replaced. A new date means the
  // medicine was refilled, which ends the reminder to do so.
  if (date !== medicine.prescription_fill?.date) medicine.is_time_to_refill = false
  // A refill on the 1st with 30 days of supply makes the next one due on the 31st of a long month.
  // Without a date or supply, a `next_refill_date` already in `fill` stays.
  medicine.prescription_fill = {
    ...fill, ...date && days_supply && { next_refill_date: moment(date).add(days_supply, 'days').format('YYYY-MM-DD') },
  }
}

/**
 * Records a refill in the medicine's history and, if it is the newest, as the latest one as well.
 */
function refill(asked: Asked) {
  const { member_pharmaceutical, pharmacy, ...told } = asked.body as
    unknown as LatestFill & { date: string, member_pharmaceutical: number, pharmacy: Pharmacy['id'] | null }
  const medicine = medicineOf(asked, member_pharmaceutical)
  const { by, fills = [], prescription_fill: latest } = medicine
  // A refill that was entered with the medicine isn't in `fills` yet.
  const known = !latest?.date || fills.some(({ date }) => date === latest.date) ? fills
    : [{ by, pharmacy: latest.pharmacy, date: latest.date }, ...fills]
  // The date identifies a refill, so each day can have one. The latest refill is part of `known`,
  // so repeating its day is refused too.
  if (known.some(({ date }) => date === told.date)) throw refused({ non_field_errors: ['A refill of this day was reported already.'] })
  const from = pharmacyWith(asked.platform, pharmacy)
  medicine.fills = [...known, { by, pharmacy: from, date: told.date }].sort((one, other) => other.date.localeCompare(one.date))
  // An older refill that is reported late goes into the history only; it must not move the next
  // refill date back.
  if (latest?.date && latest.date > told.date) return
  // Empty fields keep their old value. 0 refills remaining isn't empty.
  const news = Object.fromEntries(Object.entries({ ...told, pharmacy: from }).filter(([, value]) => value != null))
  // What wasn't told comes from the latest refill, including `days_supply`, so the next date can
  // be worked out from the new date alone.
  keepFill(medicine, { ...latest, ...news })
}

// Prices

const offers = (scale: number) => [
  { pharmacy: 'Five Points Pharmacy', price: 6.2 * scale, location: '1109 20th Street South, Birmingham', types: ['coupon'] as const, url: 'https://prices.example/coupon/1' },
  { pharmacy: 'Elm Street Pharmacy', price: 8.75 * scale, location: '318 Elm Street, Birmingham', types: ['membership'] as const, url: 'https://prices.example/membership' },
  { pharmacy: 'Harborview Pharmacy', price: 14 * scale, location: '1200 20th Street South, Birmingham', types: ['cash'] as const },
  { pharmacy: 'Southside Community Health Center Pharmacy', price: 15.4 * scale, types: ['cash'] as const },
].map((offer) => ({ ...offer, types: [...offer.types], price: Math.round(offer.price * 100) / 100 }))

function prices({ query: { dosage = '10mg', name = '', quantity } }: Asked): DrugPriceComparison {
  if (name === 'Alendronate') throw new Refusal(400, { detail: 'There are no prices for this drug.' })
  // The length of the name sets the scale, so a drug keeps its prices between calls. 'Metformin'
  // has 9 letters, which gives 2 and a first price of 12.40.
  const list = offers(1 + name.length % 4)
  const shown = { name, dosage, form: 'tablet', quantity: Number(quantity ?? 30) }
  if (name === 'Furosemide') return { ...shown, prices_data: list.slice(0, 1) }
  // Metformin's prices come as an object with the keys 0 to 3 instead of a list, so the app meets
  // both shapes.
  return { ...shown, prices_data: name === 'Metformin' ? Object.fromEntries(list.map((one, index) => [index, one])) : list }
}

const plans: PlanPharmacyChoices = {
  plans: [
    { name: 'HMO Silver $4,500 Deductible', external_id: 'HMO-S' }, { name: 'PPO Gold $1,750 Deductible', external_id: 'PPO-G' },
    { name: 'PPO Platinum $500 Deductible', external_id: 'PPO-P' },
  ],
  pharmacy_types: [
    { display: '1 Month Supply via in-network retail pharmacy', code: 'R30' }, { display: '3 Month Supply via mail order', code: 'M90' },
  ],
}
/** A drug of the plan's formulary, in the form of a member's medicine. */
function ofFormulary({ ids, query }: Asked): MemberPharmaceutical | undefined {
  // Gives undefined unless the query asks for the formulary and the dosage exists;
  // `prescription.list` then falls back to the member's own medicine.
  const drug = query.is_formulary === 'true' ? dosage(ids[0]) : undefined
  return drug && { id: Number(drug.id), pharmaceutical: drug, medication_type: categories[0]!, quantity: 30 }
}
function planPrices({ query: { get_only_price, pharmacy_type, plan_id = 'PPO-G' } }: Asked): RtpbcPricing {
  // Mail order costs 2.5 times the monthly price: 'PPO-G' gives 10 a month or 25 by mail. An
  // unknown plan costs 10 a month as well.
  const month = { 'HMO-S': 18, 'PPO-G': 10, 'PPO-P': 4 }[plan_id] ?? 10
  return {
    coverage_price: { patient_responsibility: pharmacy_type === 'M90' ? month * 2.5 : month },
    alternatives: get_only_price ? undefined : [
      { name: 'Benazepril', generic_name: 'benazepril hydrochloride', dosage: '10 mg', supply: 30, price: 6, is_generic: true },
      { name: 'Losartan', generic_name: 'losartan potassium', dosage: '50 mg', supply: 30, price: 9.5, is_generic: true },
    ],
  }
}

/**
 * The set removes repeated names and keeps the order in which they first appear.
 */
const choicesOf = (names: (string | undefined)[]) => [...new Set(names)].filter((name) => name !== undefined).map((name) => ({ id: name, display_text: name }))

export const medicines: Handlers = {
  prescription_search: { GET: search },
  prescription_filter_choices: {
    GET: (asked) => {
      const { medicines } = cabinet(asked)
      // Keyed by id, so a pharmacy appears once however many medicines come from it. Medicines
      // without one share the key undefined, which is filtered out below.
      const pharmacies = new Map(medicines.map(({ prescription_fill }) => [prescription_fill?.pharmacy?.id, prescription_fill?.pharmacy?.name]))
      return {
        pharmacy: [...pharmacies].filter(([id]) => id).map(([id, display_text]) => ({ id, display_text })),
        pharmaceutical: choicesOf(medicines.map(({ pharmaceutical }) => pharmaceutical.name)),
      }
    },
  },
  prescriptions_mark_none: { POST: (asked) => { cabinet(asked).takesNone = true } },
  'prescription.list': { GET: (asked) => ofFormulary(asked) ?? shown(asked, medicineOf(asked)) },
  prescription_add: { POST: add },
  'prescription.update': { POST: (asked) => save(asked, medicineOf(asked)) },
  'prescription.historical': { PUT: (asked) => { medicineOf(asked).is_historical = true } },
  'prescription.remove': {
    DELETE: (asked) => {
      const own = cabinet(asked)
      // The lookup runs while the old list is still in place. An unknown id throws before the
      // assignment, so nothing is removed.
      own.medicines = own.medicines.filter((one) => one !== medicineOf(asked))
    },
  },
  'prescription.update_image': {
    PATCH: (asked) => { medicineOf(asked).pill_image = `data:image/jpeg;base64,${String(asked.body.pill_image)}` },
  },

  prescriptions_category_choices: {
    GET: (asked) => ({ choices: categories.map((one) => ({ ...one, display_text: wordFor(asked, one.display_text!, SPANISH) })) }),
  },
  prescription_choices: {
    GET: ({ query: { condition, medication_type, page, paginate_by } }) => {
      // With a condition, every third name remains, so the choice visibly narrows.
      const names = namesOf(Number(medication_type)).filter((_, index) => !condition || index % 3 === 0)
      // Pages count from 1: page 2 with 20 per page covers positions 20 to 39, and `next` is null
      // once the end of the list is reached.
      const end = Number(page) * Number(paginate_by)
      return { results: names.slice(end - Number(paginate_by), end), next: end < names.length ? `?page=${Number(page) + 1}` : null }
    },
  },
  prescriptions_dosages: {
    // `pharmaceutical_id`: a product chosen by picture, which replaces its dosage.
    GET: ({ query: { name = '', pharmaceutical_id } }) =>
      dosagesOf(name).map((one) => productsOf(one.id).find(({ id }) => String(id) === pharmaceutical_id) ?? one),
  },
  medication_images: { GET: ({ query }) => productsOf(query.pharmaceutical?.split('-')[0]) },

  reminders: { GET: dosesOn },
  'medication_alert.create_update': {
    POST: (asked) => remind(asked, medicineOf(asked), asked.body as unknown as MedicationAlertSubmission),
  },
  'medication_alert.remove': { DELETE: (asked) => { medicineOf(asked).alert = undefined } },
  'medication_alert.update_status': { PUT: answerDose },
  submit_medication_survey: {
    POST: ({ headers, ids: [, questionnaire] }) => {
      // The header has to name the questionnaire from the second id of the URL, which ties the
      // answers to that questionnaire.
      if (headers['response-token'] !== `answers-${questionnaire}`) throw refused({ detail: 'The answers belong to no questionnaire.' })
    },
  },

  pending_prescription_refills: { GET: pending },
  prescriptionFill: {
    GET: (asked): FillDetails => {
      const { id, pharmaceutical, prescription_fill } = medicineOf(asked)
      return { id, pharmaceutical, prescription_fill, days_supply: prescription_fill?.days_supply, date: prescription_fill?.date }
    },
  },
  createPrescriptionFill: { POST: refill },

  goodrx_drug_search: {
    GET: ({ query: { query = '' } }) => ({
      candidates: [1, 2, 3].flatMap(namesOf).map(({ id }) => id).filter((name) => name.toLowerCase().includes(query.toLowerCase())).slice(0, 20),
    }),
  },
  goodrx_price_compare: { GET: prices },
  goodrx_get_coupon_click: { POST: () => {} },
  'prescription.rtpbc': { GET: planPrices },
  'prescription.quenby-plans': { GET: () => plans },
  'prescription.formulary-list': {
    // Takes the first three names of types 1 and 2. Choosing a plan moves each tier on by one, and
    // after 4 it starts again: index 3 is 'Tier 4' without a plan and 'Tier 1' with one.
    GET: ({ query: { plan_id } }): FormularyDrug[] => [1, 2].flatMap((type) => namesOf(type).slice(0, 3)).map(({ id: name }, index) => {
      // The `!` needs each listed name to have at least one dosage; the first one stands for the
      // drug.
      const drug = dosagesOf(name)[0]!
      return { id: Number(drug.id), name, generic_name: drug.generic_name, dosage: strengthOf(drug), ndc: drug.ndc_code, chip_name: `Tier ${(index + (plan_id ? 1 : 0)) % 4 + 1}` }
    }),
  },
}
