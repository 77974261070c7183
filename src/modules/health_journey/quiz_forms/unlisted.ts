/*
 * Compares the current answers on diseases, surgeries and allergies with the options now offered
 * and keeps the rows whose id is gone from them. `missingIn` takes the options of one subject and
 * returns a filter, which `unlistedOf` applies to the answers on that subject. Rows with chosen
 * details are then reshaped to the `selected_options` form of the payload.
 */
import { NO_CATEGORY } from './diseases'
import type { Choice, Id, MedicalHistoryPayload, MedicalHistoryQuestionnaire } from './records'
import { hasId } from './rows'

/**
 * `Required` makes each list present, if only as an empty array, so `unlistedSurgeries` can spread
 * two of them unchecked.
 */
export type Unlisted = Required<Omit<MedicalHistoryPayload, 'other_surgeries' | 'other_allergies'>>

/**
 * Earlier answers about diseases, surgeries and allergies that the lists no longer offer.
 * The form can't show them, so they are sent as they came.
 */
export function unlistedOf(asked: MedicalHistoryQuestionnaire): Unlisted {
  const groups = asked.diseases.answer.options
  const diseases = missingIn(Object.values(groups).flatMap(({ options = [] }) => options))
  // Both surgery questions share one pool of options: an id offered by either of them counts as
  // listed for all three surgery answers.
  const surgeries = missingIn([...asked.surgeries.answer.options ?? [], ...asked.detailed_surgeries.answer.options ?? []])
  const allergies = missingIn(Object.values(asked.allergies.answer.options).flatMap(({ options = [] }) => options))
  // Rows of `other_diseases` are judged by category instead of id: one is kept if it names a
  // category that has no group any more. `other_reactions` are first given an `id` and `value`, so
  // that the allergy filter can read them.
  return {
    diseases: diseases(asked.diseases.answer.current_value),
    other_diseases: (asked.other_diseases.answer.current_value ?? []).filter(({ category }) => category !== NO_CATEGORY && !groups[category]),
    detailed_diseases_category: diseases(asked.detailed_diseases_category.answer.current_value)
      .map(({ diagnosis_options = [], id }) => ({ id, selected_options: diagnosis_options })),
    surgeries: surgeries(asked.surgeries.answer.current_value),
    detailed_surgeries: surgeries(asked.detailed_surgeries.answer.current_value)
      .map(({ detail = '', detail_description, id, value }) => ({ id, value, ...detail_description && { [detail_description]: detail } })),
    detailed_surgeries_category: surgeries(asked.detailed_surgeries_category.answer.current_value)
      .map(({ id, surgery_options = [] }) => ({ id, selected_options: surgery_options })),
    allergies: allergies(asked.allergies.answer.current_value).map(({ id, reactions = [] }) => ({ id, selected_options: reactions })),
    other_reactions: allergies((asked.other_reactions.answer.current_value ?? [])
      .map(({ allergy_id, reaction_name }) => ({ id: allergy_id, value: reaction_name }))),
  }
}

export const unlistedSurgeries = ({ detailed_surgeries, surgeries }: Unlisted) => [...surgeries, ...detailed_surgeries]

/**
 * The inner function is generic, so one set of options can filter rows of different shapes without
 * losing their type. An undefined answer gives an empty list.
 */
const missingIn = (options: Choice[]) => <Row extends { id: Id }>(rows: Row[] = []) =>
  rows.filter((row) => !hasId(options.map(({ id }) => id), row.id))
