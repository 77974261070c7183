import type {
  Choice, DetailedSurgeriesQuestion, EntryRow, Id, MedicalHistoryPayload, OtherSurgeriesQuestion, OtherSurgery,
  Selectable, SubOptionMap, SurgeriesQuestion, SurgeryCategoriesQuestion, SurgeryFields,
} from './records'
import { byText, chosenIds, dayOf, monthAndYear, subOptions } from './rows'

/** Surgeries by id. Those with a further detail are sent in a list of their own. */
const surgeries: Record<Id, Choice | undefined> = {}
const detailedSurgeries: Record<Id, Choice | undefined> = {}

const keep = (known: typeof surgeries) => (options: Choice[] = []) => {
  for (const option of options) known[option.id] = option
}
export const createSurgeryFieldsMap = keep(surgeries)
export const createDetailedSurgeryFieldsMap = keep(detailedSurgeries)

/** The name of the further detail to ask about a surgery, by the surgery's id. */
export const createDetailedSurgeryMapping = (
  details: Record<string, object | null> = {},
): Record<string, string> => Object.fromEntries(Object.entries(details).flatMap(([id, fields]) =>
  Object.keys(fields ?? {}).filter((name) => name !== 'value').map((name) => [id, name])))

export function getSurgeryFieldsCurrentValues(
  { answer: plain }: SurgeriesQuestion, { answer: detailed }: DetailedSurgeriesQuestion,
): SurgeryFields {
  const options = [...plain.options ?? [], ...detailed.options ?? []].sort(byText(({ display_text }) => display_text))
  createSurgeryFieldsMap(options)
  createDetailedSurgeryFieldsMap(detailed.options)

  const fields: SurgeryFields = Object.fromEntries(
    options.map(({ id, display_text }) => [display_text, { id, selected: false, model: {} }]))
  const add = (id: Id, model: SurgeryFields[string]['model']) => {
    const field = fields[surgeries[id]?.display_text ?? '']
    if (field?.selected) (field.more ??= []).push(model)
    else if (field) Object.assign(field, { selected: true, model })
  }
  for (const { id, value } of plain.current_value ?? []) add(id, monthAndYear(value))
  for (const { id, value, detail_description, detail } of detailed.current_value ?? []) {
    add(id, { ...monthAndYear(value), ...(detail_description && { [detail_description]: detail }) })
  }
  return fields
}

export const getSurgerySubcategories = ({ answer }: SurgeryCategoriesQuestion) => subOptions(
  answer.dependent_field_type,
  (surgery) => answer.current_value?.find(({ id }) => String(id) === surgery)?.surgery_options ?? [])

const otherSurgeries = ({ answer }: OtherSurgeriesQuestion) =>
  (answer.current_value ?? []).map(({ id, value }) => ({ id, ...monthAndYear(value) }))

/** Typed surgeries, and whether there are any. */
export function getOtherSurgeryFieldsCurrentValues(
  question: OtherSurgeriesQuestion, flag: Selectable,
): [EntryRow<OtherSurgery>[], Selectable] {
  const rows = otherSurgeries(question).map((model, place) => ({ id: place + 1, model }))
  flag.selected ||= rows.length > 0
  return [rows, flag]
}

/** For forms that take a single typed surgery. */
export interface OtherSurgeryField extends Selectable { id: 'other', model: Partial<OtherSurgery> }
export function getOtherCategorySurgeryFieldAnswer(question: OtherSurgeriesQuestion): OtherSurgeryField {
  const [model] = otherSurgeries(question)
  return { id: 'other', selected: !!model, model: model ?? {} }
}

export function getSurgeryPayload(fields: SurgeryFields, details: Record<string, string> = {}, kinds: SubOptionMap = {}) {
  const payload: Pick<MedicalHistoryPayload, 'surgeries' | 'detailed_surgeries' | 'detailed_surgeries_category'> = {
    surgeries: [], detailed_surgeries: [], detailed_surgeries_category: [],
  }
  for (const { id, selected, model, more = [] } of Object.values(fields)) {
    const dated = [model, ...more].filter(({ month, year }) => month && year)
    if (!selected || !dated.length) continue
    const detail = details[id]
    payload[detailedSurgeries[id] ? 'detailed_surgeries' : 'surgeries'].push(
      ...dated.map((one) => ({ id, value: dayOf(one), ...(detail && { [detail]: one[detail] ?? '' }) })))
    if (kinds[id]) payload.detailed_surgeries_category.push({ id, selected_options: chosenIds(kinds[id]) })
  }
  return payload
}

const otherPayload = (model: Partial<OtherSurgery>) => ({ id: model.id!, value: dayOf(model) })
export const getOtherSurgeryPayload = (rows: EntryRow<OtherSurgery>[], flag?: Selectable) =>
  (flag?.selected ? rows : []).map(({ model }) => otherPayload(model))
export const getOtherSurgeryModalPayload = ({ selected, model }: OtherSurgeryField) => selected ? [otherPayload(model)] : []
