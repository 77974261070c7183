import { overNewest } from '@/core/sending/overNewest'
import { withoutNulls } from '@/shared/questionnaire/withoutNulls'
import * as forms from '../quiz_forms'
import type { DetailedSurgeriesQuestion, MedicalHistoryPayload, MedicalHistoryQuestionnaire } from '../quiz_forms'
import { unlistedOf, unlistedSurgeries } from '../quiz_forms/unlisted'
import type { Unlisted } from '../quiz_forms/unlisted'

/** Questions that the platform may leave out when they have no answer. */
const OFTEN_EMPTY = [
  'other_diseases', 'detailed_diseases_category', 'detailed_surgeries', 'detailed_surgeries_category', 'other_surgeries', 'other_reactions',
  'other_allergies',
] as const

/** The questionnaire as a form, with all earlier answers, even those that a screen doesn't show. */
export function medicalHistoryOf(received: MedicalHistoryQuestionnaire) {
  const questionnaire = withoutNulls(received)
  for (const name of OFTEN_EMPTY) Object.assign(questionnaire, { [name]: { answer: {}, ...questionnaire[name] as object } })
  const { allergies, diseases, other_diseases, other_reactions, validation_rules } = questionnaire
  forms.createDiseaseFieldsMap(diseases)
  forms.createDependentFieldsMap(diseases.answer.dependent_field_options)
  const allergyFields = forms.getAllergyFieldsCurrentValues(
    allergies, forms.fetchAllergyIds(allergies.answer.current_value), other_reactions.answer.current_value)
  const [otherDiseases, hasOtherDiseases] = forms.getOtherDiseaseFieldsCurrentValues(other_diseases)
  const [otherSurgeries, hasOtherSurgeries] = forms.getOtherSurgeryFieldsCurrentValues(questionnaire.other_surgeries, { selected: false })
  const [otherAllergies, hasOtherAllergies] = forms.getOtherAllergyFieldsCurrentValues(questionnaire.other_allergies, { selected: false })
  const surgeries = forms.getSurgeryFieldsCurrentValues(questionnaire.surgeries, questionnaire.detailed_surgeries)
  const details = received.detailed_surgeries as Partial<DetailedSurgeriesQuestion> | null
  const unlisted = unlistedOf(questionnaire)
  const isKnown = !!questionnaire.completed_medical_quiz
  /** "Yes" if something is on record. Otherwise "No", or no answer yet for new members. */
  const hasAny = (fields: Record<string, { selected: boolean }>, others: { selected: boolean }, further: unknown[]) =>
    others.selected || further.length > 0 || Object.values(fields).some(({ selected }) => selected) || (isKnown ? false : undefined)

  return {
    ages: diseases.answer.dependent_field_options ?? [], rules: validation_rules ?? {}, isKnown, unlisted,
    conditions: forms.getDiseaseFieldsCurrentValues(diseases, other_diseases),
    diseaseKinds: forms.getDiseaseSubcategories(questionnaire.detailed_diseases_category), otherDiseases, hasOtherDiseases,
    hadSurgery: hasAny(surgeries, hasOtherSurgeries, unlistedSurgeries(unlisted)),
    // The names of a surgery's detail fields are keys, whose values may
    // be null. `questionnaire` has lost those keys, so read `received`.
    surgeries, surgeryDetails: forms.createDetailedSurgeryMapping(details?.answer?.dependent_field_type ?? undefined),
    surgeryKinds: forms.getSurgerySubcategories(questionnaire.detailed_surgeries_category), otherSurgeries, hasOtherSurgeries,
    hasAllergies: hasAny(allergyFields, hasOtherAllergies, unlisted.allergies),
    allergies: allergyFields, reactions: forms.createAllergyReactionMapping(allergies.answer, allergyFields), otherAllergies, hasOtherAllergies,
  }
}
export type MedicalHistory = ReturnType<typeof medicalHistoryOf>

/** Adds the rows of `unlisted` to the lists of the same names. Drafts that were begun before an update may lack it. */
const joined = <Lists extends object>(lists: Lists, unlisted: Partial<Unlisted> = {}) => Object.fromEntries(
  Object.entries(lists).map(([name, rows]) => [name, [...rows as unknown[], ...unlisted[name as keyof Unlisted] ?? []]])) as Lists

/** The request body. After a "No", what was ticked before isn't sent. */
export function payloadOf(history: MedicalHistory): MedicalHistoryPayload {
  const {
    allergies, conditions, diseaseKinds, hadSurgery, hasAllergies, hasOtherAllergies, hasOtherDiseases, hasOtherSurgeries, otherAllergies,
    otherDiseases, otherSurgeries, reactions, surgeries, surgeryDetails, surgeryKinds, unlisted,
  } = history
  return {
    ...joined(forms.getDiseasesPayload(conditions, diseaseKinds, otherDiseases, hasOtherDiseases), unlisted),
    ...joined(forms.getSurgeryPayload(hadSurgery ? surgeries : {}, surgeryDetails, surgeryKinds), hadSurgery ? unlisted : {}),
    other_surgeries: hadSurgery ? forms.getOtherSurgeryPayload(otherSurgeries, hasOtherSurgeries) : [],
    ...hasAllergies !== undefined && {
      ...joined(forms.getAllergyPayload(hasAllergies ? allergies : {}, reactions), hasAllergies ? unlisted : {}),
      other_allergies: hasAllergies ? forms.getOtherAllergyPayload(otherAllergies, hasOtherAllergies) : [],
    },
  }
}

/** Fields by topic, for `overRecord`. Changes to fields not listed here are lost. */
const TOPICS: (keyof MedicalHistory)[][] = [
  ['conditions', 'diseaseKinds', 'otherDiseases', 'hasOtherDiseases'],
  ['hadSurgery', 'surgeries', 'surgeryKinds', 'otherSurgeries', 'hasOtherSurgeries'],
  ['hasAllergies', 'allergies', 'reactions', 'otherAllergies', 'hasOtherAllergies'],
]
/** Merges a draft into the newest record. Topics that the member hasn't changed take the record's answers. */
export function overRecord(newest: MedicalHistory, { before = [newest], history }: { before?: MedicalHistory[], history: MedicalHistory }) {
  const told = (one: MedicalHistory, topic: typeof TOPICS[number]) => JSON.stringify(topic.map((name) => one[name]))
  const changed = TOPICS.filter((topic) => before.some((one) => told(one, topic) !== told(history, topic))).flat()
  const over = (one: MedicalHistory): MedicalHistory => ({ ...newest, ...Object.fromEntries(changed.map((name) => [name, one[name]])) })
  return { before: before.map(over), history: over(history) }
}

/** Lists with details of the entries in another list. */
const MORE_OF: Record<string, string> = {
  detailed_diseases_category: 'diseases', detailed_surgeries: 'surgeries', detailed_surgeries_category: 'surgeries', other_reactions: 'allergies',
}
/** All entries about one illness, surgery or allergy get the same id, so they are merged as one. */
const byThing = (payload: MedicalHistoryPayload) => ({
  told: Object.entries(payload).flatMap(([list, rows]) => (rows as { id: forms.Id }[]).map((row) => ({ id: `${MORE_OF[list] ?? list} ${row.id}`, list, row }))),
})
const inOneOrder = (payload: MedicalHistoryPayload) => byThing(payload).told.map((thing) => JSON.stringify(thing)).sort().join()
export const saysSame = (one: MedicalHistoryPayload, other: MedicalHistoryPayload) => inOneOrder(one) === inOneOrder(other)
/** Merges the member's changes into the newest record, so that changes from elsewhere stay. */
export async function withNewest(before: MedicalHistoryPayload[], now: MedicalHistoryPayload, look: () => Promise<MedicalHistoryPayload>) {
  const { told } = await overNewest(before.map(byThing), byThing(now), async () => byThing(await look()))
  const rowsOf = (name: string) => told.flatMap(({ list, row }) => list === name ? [row] : [])
  return Object.fromEntries(Object.keys(now).map((name) => [name, rowsOf(name)])) as unknown as MedicalHistoryPayload
}

export const hasCategory = ({ conditions }: MedicalHistory) => Object.values(conditions).some(({ selected }) => selected)
export const hasSurgery = ({ hasOtherSurgeries, surgeries, unlisted }: MedicalHistory) =>
  hasOtherSurgeries.selected || Object.values(surgeries).some(({ selected }) => selected) || unlistedSurgeries(unlisted).length > 0
/** Whether an allergy is ticked, and one of its reactions if it has any. "Other" is enough by itself. */
export function hasAllergy({ allergies, hasOtherAllergies, reactions, unlisted }: MedicalHistory) {
  const ticked = Object.values(allergies).filter(({ selected }) => selected)
    .flatMap((type) => type.allergies).filter(({ selected }) => selected)
  return hasOtherAllergies.selected || unlisted.allergies.length > 0
    || ticked.some(({ id }) => !reactions[id]?.length || reactions[id].some(({ selected }) => selected))
}
