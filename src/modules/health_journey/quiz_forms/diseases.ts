import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import type {
  Choice, ConditionFields, ConditionModel, DetailedDiseasesQuestion, DiseaseOption, DiseasesQuestion, EntryRow, Id,
  MedicalHistoryPayload, OtherDisease, OtherDiseasesQuestion, Selectable, SubOptionMap,
} from './records'
import { byText, chosenIds, subOptions } from './rows'

const { OTHER_CONDITION } = OV_CONSTANTS
/** Category of typed diseases that belong to no other. */
export const NO_CATEGORY = 'other'

/** Names for the ids in answers, shared by the questionnaires of all screens. */
export const known = {
  diseases: {} as Record<Id, DiseaseOption | undefined>,
  categoryOfDisease: {} as Record<Id, string | undefined>,
  categories: {} as Record<string, string | undefined>,
  /** Choices for a further question about a disease, such as the age at diagnosis. */
  dependentChoices: {} as Record<Id, Choice | undefined>,
}

/** The id as the option has it: a number, where answers on record may have "4". */
const ownId = (options: Record<Id, Choice | undefined>, id: Id) => options[id]?.id ?? id
export const ownDisease = (id: Id) => ownId(known.diseases, id)
export const ownAge = (id: Id) => ownId(known.dependentChoices, id)

/** Call this before building the fields: it fills `known`, which they use. */
export function createDiseaseFieldsMap({ answer }: DiseasesQuestion) {
  for (const [key, { display_name, options = [] }] of Object.entries(answer.options)) {
    known.categories[key] = display_name
    for (const option of options) {
      known.diseases[option.id] = option
      known.categoryOfDisease[option.id] = display_name
    }
  }
}
export function createDependentFieldsMap(choices: Choice[] = []) {
  for (const choice of choices) known.dependentChoices[choice.id] = choice
}

export const getMedicalCondition = ({ answer }: DiseasesQuestion) =>
  Object.values(answer.options).map(({ display_name }) => display_name).sort(byText((name) => name))

/** The further question about a disease: a list of choices, "text", or false if there is none. */
export function getFurtherChoiceOfDisease(id: Id) {
  const choices = known.diseases[id]?.choices
  return choices ? choices.length > 0 && choices : 'text'
}

export function getDiseaseFieldsCurrentValues(diseases: DiseasesQuestion, others: OtherDiseasesQuestion): ConditionFields {
  const other = { id: OTHER_CONDITION, display_text: translate('Other') }
  const fields: ConditionFields = Object.fromEntries(Object.entries(diseases.answer.options).map(
    ([id, { display_name, options = [] }]) => [display_name, {
      id, diseases: [...options, other], selected: false, currentValues: [{ id: 1, model: {} }],
    }]))

  function add(category: string | undefined, model: Partial<ConditionModel>) {
    const field = fields[category!]
    if (!field) return
    field.selected = true
    const last = field.currentValues.at(-1)!
    if (last.model.id === undefined) last.model = model
    else field.currentValues.push({ id: last.id + 1, model })
  }
  for (const { id, value } of diseases.answer.current_value ?? []) add(known.categoryOfDisease[id], { id: ownDisease(id), value: ownAge(value) })
  for (const { category, id, value } of others.answer.current_value ?? []) {
    add(known.categories[category], { id: OTHER_CONDITION, subId: id, category, value: ownAge(value) })
  }
  return fields
}

/** Diseases typed without a category, and whether there are any. */
export function getOtherDiseaseFieldsCurrentValues(
  { answer }: OtherDiseasesQuestion,
): [EntryRow<OtherDisease>[], Selectable] {
  const rows = (answer.current_value ?? []).flatMap(({ category, id, value }, place) =>
    category === NO_CATEGORY ? [{ id: place + 1, model: { id, age: ownAge(value) } }] : [])
  return [rows, { selected: rows.length > 0 }]
}

export const getDiseaseSubcategories = ({ answer }: DetailedDiseasesQuestion) => subOptions(
  answer.dependent_field_type,
  (disease) => answer.current_value?.find(({ id }) => String(id) === disease)?.diagnosis_options ?? [])

export function getDiseasesPayload(
  fields: ConditionFields, kinds: SubOptionMap = {}, others: EntryRow<OtherDisease>[] = [], hasOthers?: Selectable,
): Pick<MedicalHistoryPayload, 'diseases' | 'other_diseases' | 'detailed_diseases_category'> {
  const rows = Object.values(fields).filter(({ selected }) => selected)
    .flatMap(({ id: category, currentValues }) => currentValues.map(({ model }) => ({ ...model, category })))
    .filter(({ id }) => id !== undefined) as ConditionModel[]
  const isOther = ({ id }: ConditionModel) => id === OTHER_CONDITION
  return {
    diseases: rows.filter((row) => !isOther(row)).map(({ id, value }) => ({ id, value })),
    other_diseases: [
      ...rows.filter(isOther).map(({ category, subId, value }) => ({ category, id: subId, value })),
      ...(hasOthers?.selected ? others : []).map(({ model }) => ({ category: NO_CATEGORY, id: model.id!, value: model.age! })),
    ],
    detailed_diseases_category: Object.entries(kinds)
      .map(([id, options]) => ({ id: known.diseases[id]?.id ?? id, selected_options: chosenIds(options) }))
      .filter(({ id, selected_options }) => selected_options.length && rows.some((row) => row.id === id)),
  }
}
