import { OV_CONSTANTS } from '@/core/constants'
import type {
  AllergiesQuestion, AllergyField, AllergyFields, EntryRow, Id, MedicalHistoryPayload, OtherAllergiesQuestion, OtherAllergy,
  OtherReaction, ReactionMapping, Selectable,
} from './records'
import { byText, hasId } from './rows'

const { OTHER_ALLERGY_TEXT, OTHER_REACTION_ID } = OV_CONSTANTS

export const getAllergyType = ({ answer }: AllergiesQuestion) =>
  Object.values(answer.options).map(({ display_name }) => display_name).sort(byText((name) => name))

export const fetchAllergyIds = (records: { id: Id }[] = []) => records.map(({ id }) => id)

export const getAllergyFieldsCurrentValues = (
  { answer }: AllergiesQuestion, current: Id[], reactions: OtherReaction[] = [],
): AllergyFields => Object.fromEntries(Object.entries(answer.options).map(([key, { display_name, options = [] }]) => {
  const allergies = options.map((option) => ({
    ...option, selected: hasId(current, option.id),
    OtherReaction: reactions.flatMap(({ allergy_id, reaction_name }, id) =>
      hasId([allergy_id], option.id) ? [{ id, model: { name: reaction_name } }] : []),
  }))
  return [display_name, { id: key, allergies, selected: allergies.some(({ selected }) => selected) }]
}))

/** The reactions to tick, by allergy. */
export const createAllergyReactionMapping = (
  { current_value = [], dependent_field_options = [] }: AllergiesQuestion['answer'], fields: AllergyFields,
): ReactionMapping => Object.fromEntries(Object.values(fields).flatMap(({ allergies }) => allergies)
  .filter(({ id }) => id !== OTHER_ALLERGY_TEXT)
  .map((allergy) => {
    const reactions = current_value.filter(({ id }) => hasId([id], allergy.id)).flatMap((one) => one.reactions ?? [])
    const isTyped = allergy.OtherReaction.length > 0
    const unlisted = reactions.filter((id) => !hasId(dependent_field_options.map((choice) => choice.id), id))
    return [allergy.id, [
      ...dependent_field_options.map((choice) =>
        ({ ...choice, selected: hasId(reactions, choice.id) || (isTyped && choice.id === OTHER_REACTION_ID) })),
      // Reactions that the list no longer offers are sent as they came. Without a text they don't show.
      ...unlisted.map((id) => ({ id, display_text: '', selected: true })),
    ]]
  }))

/** Typed allergies, and whether there are any. */
export function getOtherAllergyFieldsCurrentValues(
  { answer }: OtherAllergiesQuestion, flag: Selectable,
): [EntryRow<OtherAllergy>[], Selectable] {
  const rows = (answer.current_value ?? []).map(({ name, reactions }, place) => ({
    id: place + 1, model: { name, reaction: reactions },
  }))
  flag.selected ||= rows.length > 0
  return [rows, flag]
}

/** Typed reactions count while "Other" is ticked, or if there are none to tick. */
export const typedReactions = ({ id, OtherReaction }: AllergyField['allergies'][number], reactions: ReactionMapping) =>
  reactions[id]?.find((choice) => choice.id === OTHER_REACTION_ID)?.selected ?? true ? OtherReaction : []

export function getAllergyPayload(
  fields: AllergyFields, reactions: ReactionMapping,
): Pick<MedicalHistoryPayload, 'allergies' | 'other_reactions'> {
  const chosen = Object.values(fields).filter(({ selected }) => selected)
    .flatMap(({ allergies }) => allergies.filter(({ selected }) => selected))
  return {
    allergies: chosen.map(({ id }) => ({
      id, selected_options: (reactions[id] ?? [])
        .filter((choice) => choice.selected && choice.id !== OTHER_REACTION_ID).map((choice) => choice.id),
    })),
    other_reactions: chosen.flatMap((allergy) =>
      typedReactions(allergy, reactions).map(({ model }) => ({ id: allergy.id, value: model.name! }))),
  }
}

export const getOtherAllergyPayload = (rows: EntryRow<OtherAllergy>[], flag: Selectable) =>
  (flag.selected ? rows : []).map(({ model }) => ({ id: model.name!, value: model.reaction! }))
