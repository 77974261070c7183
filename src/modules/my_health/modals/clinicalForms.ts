/*
 * Describes each kind of clinical record a member can add: its wording, how the shared form is
 * saved, how to recognise the saved record in the summary, and what to say on failure. A caller
 * looks a kind up in `CLINICAL_KINDS`, fills a form from `emptyForm` and passes it to `save`;
 * `alike` and `failure` then work on the same form. Days pass through `momentOf` both for sending
 * and for most comparisons, so the two must be changed together.
 */
import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { isAlike } from '@/core/sending/isAlike'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { AllergyNameChoice } from '@/modules/settings/allergies/allergiesService'
import { toUTC } from '@/shared/commonUtils/dates/toUTC'
import type { Choice } from '@/shared/records/choice'
import type { ClinicalSummarySections } from '../clinical_summary/clinicalSummary'
import type { ImmunizationChoice, NewVitals } from '../clinicalSummaryService'
import type { ProviderOption } from './health_provider_modal/HealthProviderModalCtrl'

const { formats: { defaultDate, filterDateTime }, ISO_DATETIME_FORMAT, vitalFieldUnits } = OV_CONSTANTS

/**
 * The name is null until a vital is chosen. Such rows aren't sent.
 */
export interface VitalRow { id: number, name: string | null, values: Record<string, number | undefined> }
/** The fields of all kinds of records. Each kind uses some. */
export interface ClinicalDataForm {
  name: string
  text: string
  allergy?: AllergyNameChoice
  status?: Choice
  severity?: Choice
  reactions: string
  onsetDate?: MomentInput
  lastEpisode?: MomentInput
  treatment: string
  encounterDate?: MomentInput
  physicianId?: ProviderOption
  visitType?: string
  instructions: string
  followUpPlans: string
  reportingDate?: MomentInput
  vitals: VitalRow[]
  immunization?: ImmunizationChoice
  /**
   * The ids tell the rows apart in the form; only the timestamps are sent.
   */
  immunization_dates: { id: number, timestamp?: MomentInput }[]
  timestamp?: MomentInput
  procedureName: string
  /** The procedure that was picked for `procedureName`. */
  procedure?: { id: number, name: string }
}
/**
 * Makes new arrays on each call, so no two forms share rows. It starts with today as the reporting
 * day, one unnamed vital and one dose without a date.
 */
export const emptyForm = (): ClinicalDataForm => ({
  name: '', text: '', reactions: '', treatment: '', instructions: '', followUpPlans: '', procedureName: '',
  reportingDate: moment().startOf('day'), vitals: [{ id: 0, name: null, values: {} }], immunization_dates: [{ id: 1 }],
})

export interface ClinicalKind {
  title: string
  /** Names the record in "You’ve added your ...". */
  noun: string
  asksForPhysician?: 'required' | 'optional'
  /**
   * Needs a form that is already checked: the kinds read their required fields, such as `allergy`
   * or `physicianId`, without testing for undefined.
   */
  save: (services: Services, form: ClinicalDataForm) => Promise<unknown>
  /** Records in the summary that look like the form. If a try with a lost answer has worked, there is one more than before. */
  alike: (summary: Partial<ClinicalSummarySections>, form: ClinicalDataForm) => unknown[] | undefined
  /** The message for a failure for which the server gave no reason. */
  failure: (form: ClinicalDataForm, error: ApiError) => string | Markup
}

const AGAIN = '[[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]]'
/**
 * Joins the text with the shared ending first, so `translateMarkup` gets the whole message in one
 * piece.
 */
export const withAgain = (text: string) => translateMarkup(`${text} ${AGAIN}`)

/** The time to send for a day: noon in UTC, which is the same day from Honolulu to Tokyo. */
function momentOf(date: MomentInput, isProcedure = false) {
  // Takes the calendar day as shown here and sets it to noon in UTC. For 5 March, two hours ahead
  // of UTC, that is 14:00 on 5 March. Thirteen hours ahead, it is 01:00 on 6 March, the wrong day,
  // so the given date is kept.
  const noon = moment.utc(moment(date).format(defaultDate)).add(12, 'hours').local()
  // With today chosen at 10:00, two hours ahead of UTC, noon in UTC is 14:00 and still to come, so
  // midnight is kept. From 14:00 on, noon is sent, except for a procedure.
  const isToday = noon.isSame(moment(), 'day')
  // Keep midnight if noon in UTC is still to come, is on another day here, or would make a procedure of today an upcoming one.
  const keepsMidnight = (isToday && (isProcedure || noon.isAfter())) || !noon.isSame(date, 'day')
  // Returns the date with the time it came with, which is midnight only if the form gave a plain
  // day.
  return keepsMidnight ? moment(date) : noon
}

function vitalsOf({ reportingDate, vitals }: ClinicalDataForm): NewVitals {
  // The row's values are spread first, so that `name`, `value` and `unit` win over fields of the
  // same name. A row without a main value gets 0.
  return {
    date: toUTC(momentOf(reportingDate), ISO_DATETIME_FORMAT)!,
    results: vitals.filter(({ name }) => name).map(({ name, values }) =>
      ({ ...values, name: name!, value: values.value || 0, unit: vitalFieldUnits[name as keyof typeof vitalFieldUnits] })),
  }
}

/**
 * Gives undefined for a date that `toDay` can't turn into a day, so optional dates need no check
 * of their own.
 */
const day = (date: MomentInput) => toDay(date)?.format(defaultDate)
/** A day may come back as a time without its zone, so allow some hours more or less. */
const isNear = (date?: MomentInput, other: MomentInput = moment()) =>
  moment(date).isSame(other, 'day') || Math.abs(moment(date).diff(other, 'hours')) < 15

const carePlans: ClinicalKind = {
  title: 'Add a Care Plan', noun: 'care plan',
  save: ({ clinicalSummaryService }, { name, text }) => clinicalSummaryService.addPlanOfCare({ name, text }),
  // The form has no date for a care plan, so a match must be dated close to now.
  alike: ({ care_plans }, { name }) => care_plans?.filter(({ date, item }) => isAlike(item, name) && isNear(date)),
  failure: ({ name }) => translate('Sorry! Something didn\'t  go as planned. Your care need \'[[itemName]]\' did not save.', { itemName: name }),
}
const allergies: ClinicalKind = {
  title: 'Add Allergy', noun: 'allergy',
  // Severity may be left out and is then sent as null, while allergy and status must be chosen.
  save: ({ allergiesService }, { allergy, lastEpisode, onsetDate, reactions, severity, status, treatment }) =>
    allergiesService.addAllergy({
      allergy: allergy!.id, status: status!.id, severity: severity?.id ?? null, reactions, treatment,
      onset_date: day(onsetDate), last_episode: day(lastEpisode),
    }),
  // Compares names alone, whatever the dates entered.
  alike: (summary, { allergy: chosen }) => summary.allergies?.filter(({ allergy }) => isAlike(allergy?.name, chosen!.name)),
  // Takes a bad request to mean that the allergy is already on record, and any other failure for a
  // lost connection.
  failure: ({ allergy }, { status }) => status === OV_CONSTANTS.settings.BAD_REQUEST
    ? translate('[[allergyName]] is already reported.', { allergyName: allergy?.name })
    : translate('Your internet connection failed. Please try again later.'),
}
const encounters: ClinicalKind = {
  title: 'Add a Recent Medical Encounter', noun: 'encounter', asksForPhysician: 'required',
  save: ({ clinicalSummaryService }, { encounterDate, followUpPlans, instructions, physicianId, visitType }) =>
    clinicalSummaryService.addEncounters({
      encounter_date: toUTC(momentOf(encounterDate), filterDateTime)!, physician_id: physicianId!.id, visit_type: visitType!,
      follow_up_instructions: instructions, patient_instructions: followUpPlans,
    }),
  // The chosen visit type is looked for in the record's description. The date goes through
  // `momentOf` as in `save`, so both sides mean the same time.
  alike: (summary, { encounterDate, visitType }) =>
    summary.encounters?.filter(({ description, encounter_date }) =>
      isAlike(description, visitType) && isNear(encounter_date, momentOf(encounterDate))),
  failure: (_, { status }) => translate(status === OV_CONSTANTS.settings.BAD_REQUEST
    ? 'Something is wrong with the data entered for this encounter. Can you please try to enter again and see how that goes?'
    : 'An error occurred while saving the encounter. The encounter did not save.'),
}
const vitals: ClinicalKind = {
  title: 'Add a Vital', noun: 'vital',
  save: ({ $featureFlags, clinicalSummaryService, 'HealthData/HealthDataService': healthData }, form) => {
    const body = vitalsOf(form)
    // One service takes a flat list in which each result carries the date, the other a single body
    // with one date for all results.
    return $featureFlags.fetchedFeatureFlags.useFHIRHealthData
      ? healthData.addVitals(body.results.map((result) => ({ ...result, date: body.date }))) : clinicalSummaryService.addVitals(body)
  },
  // One row of the form is enough for a match, but all its values must be among the parts of the
  // result. Values of 120 and 80 match '120/80'; 120 and 85 don't.
  alike: (summary, { reportingDate, vitals: rows }) => summary.vitals?.filter(({ date, result }) =>
    isNear(date, momentOf(reportingDate)) && rows.some(({ name, values }) => isAlike(result.name, name)
      && Object.values(values).every((value) => String(result.value).split('/').includes(String(value))))),
  failure: (_, { status }) => status === OV_CONSTANTS.settings.BAD_REQUEST
    ? translate('Something is not correct about the data you have entered. Please take another look at what you are trying to save.')
    : translateMarkup('An error occurred while trying to save your vitals information. Please contact us at [[email]] if this issue persists.'),
}
const immunization: ClinicalKind = {
  title: 'Add immunization', noun: 'immunization', asksForPhysician: 'optional',
  // Sends all doses in one request. Without a chosen physician, the spread adds nothing and the
  // body has no `physician` field.
  save: ({ clinicalSummaryService }, { immunization: chosen, immunization_dates, physicianId }) =>
    clinicalSummaryService.addImmunization({
      immunization: chosen!.id, immunization_dates: immunization_dates.map(({ timestamp }) => toUTC(momentOf(timestamp), filterDateTime)!),
      ...physicianId && { physician: physicianId.id },
    }),
  // Looks for the first dose only, so the form must have at least one. Records are flattened to
  // their dates, so a dose added to an existing record still raises the count.
  alike: (summary, { immunization: chosen, immunization_dates: [first] }) =>
    summary.immunizations?.filter(({ name }) => isAlike(name, chosen!.display_text))
      // Several doses may come as one record.
      .flatMap(({ date, multiple_practitioners }) => multiple_practitioners?.map((dose) => dose.date) ?? [date])
      .filter((date) => isNear(date, momentOf(first!.timestamp))),
  failure: () => withAgain('An error occurred while adding immunization.'),
}
const procedure: ClinicalKind = {
  title: 'Add a Procedure', noun: 'procedure', asksForPhysician: 'required',
  // Passing true to `momentOf` keeps a procedure of today at midnight, even when noon in UTC has
  // passed.
  save: ({ clinicalSummaryService }, { physicianId, procedure: chosen, timestamp }) => clinicalSummaryService.addProcedure({
    timestamp: toUTC(momentOf(timestamp, true), filterDateTime)!, physician: physicianId!.id, procedure_id: chosen!.id, new_app: true,
  }),
  // Needs the same true as in `save`, or the date compared could differ from the one sent.
  alike: (summary, { procedure: chosen, timestamp }) =>
    summary.procedures?.filter(({ date, type }) => isAlike(type, chosen!.name) && isNear(date, momentOf(timestamp, true))),
  failure: () => withAgain('An error occurred while adding procedure.'),
}

/**
 * Three of the keys share one kind, so a change to `procedure` affects them all. An unknown key
 * gives undefined, which callers have to handle.
 */
export const CLINICAL_KINDS: Record<string, ClinicalKind | undefined> = {
  carePlans, allergies, encounters, vitals, immunization,
  combinedSurgeryAndProcedures: procedure, upcomingProcedure: procedure, historicalProcedure: procedure,
}
