import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { recordsOf } from '@/core/rest/recordsOf'
import { overNewest } from '@/core/sending/overNewest'
import { translate } from '@/core/texts/texts'
import type { Choice } from '@/shared/records/choice'
import type { FamilyQuestionnaire, FamilyQuestionnaireAnswers } from '../family_history/familyMembers'

export const OTHER = OV_CONSTANTS.OTHER_CONDITION
const TYPED = 'other'

/** One diagnosis, chosen from the list or typed. */
export interface DiagnosisRow { id: number, disease?: number | string, name: string, age?: number }
export interface DiagnosisCategory {
  key: string
  name: string
  /** Without a list, every diagnosis is typed. */
  diseases?: { id: number | string, display_text: string }[]
  selected: boolean
  rows: DiagnosisRow[]
}

export const emptyRow = (id = 1): DiagnosisRow => ({ id, name: '' })
/** Returns the id as the list has it: saved answers may have texts in place of numbers. */
const idIn = <Id>(list: Choice<Id>[], told: string | number): Id | undefined =>
  list.find(({ id }) => isSameId(id, told))?.id
const numbered = (rows: Omit<DiagnosisRow, 'id'>[]) => rows.length ? rows.map((row, index) => ({ ...row, id: index + 1 })) : [emptyRow()]

/** The form's categories with the saved answers. "Other" comes last. */
export function categoriesOf({ diseases, other_diseases }: FamilyQuestionnaire['questionnaire']): DiagnosisCategory[] {
  const ages = recordsOf(diseases.answer.dependent_field_options)
  const ageOf = (value: number) => idIn(ages, value) ?? value
  const typed = (key: string) => (other_diseases.answer.current_value ?? []).filter(({ category }) => category === key)
    .map(({ id, value }) => ({ disease: OTHER, name: id, age: ageOf(value) }))
  const known = (list: Choice<string | number>[]) => (diseases.answer.current_value ?? [])
    .map(({ id, value }) => ({ disease: idIn(list, id), name: '', age: ageOf(value) })).filter(({ disease }) => disease !== undefined)

  const listed = Object.entries(diseases.answer.options).map(([key, { display_name, options }]) => {
    const list = recordsOf(options)
    const rows = [...known(list), ...typed(key)]
    return {
      key, name: display_name ?? key, diseases: [...list, { id: OTHER, display_text: translate('Other') }], selected: rows.length > 0, rows: numbered(rows),
    }
  }).sort((one, other) => one.name.localeCompare(other.name))
  const rest = typed(TYPED)
  return [...listed, { key: TYPED, name: translate('Other'), selected: rest.length > 0, rows: numbered(rest) }]
}

/** Only ticked categories count; the rows of the others stay in the form. What no list offers any more is sent as it came. */
export function answersOf(
  categories: DiagnosisCategory[], hasNone: boolean, onRecord?: FamilyQuestionnaire['questionnaire'],
): FamilyQuestionnaireAnswers {
  const rows = categories.filter(({ selected }) => selected)
    .flatMap(({ diseases, key, rows: those }) => those.map((row) => ({ ...row, key, isTyped: !diseases || row.disease === OTHER })))
  const { diseases, other_diseases } = (!hasNone && onRecord) || {}
  const isListed = (told: string | number) => categories.some((category) => idIn(category.diseases ?? [], told) !== undefined)
  return {
    diseases: [
      ...rows.filter(({ isTyped }) => !isTyped).map(({ age, disease }) => ({ id: disease!, value: age! })),
      ...(diseases?.answer.current_value ?? []).filter(({ id }) => !isListed(id)),
    ],
    other_diseases: [
      ...rows.filter(({ isTyped }) => isTyped).map(({ age, key, name }) => ({ category: key, id: name, value: age! })),
      ...(other_diseases?.answer.current_value ?? []).filter(({ category }) => !categories.some(({ key }) => key === category)),
    ],
    detailed_diseases_category: [], none_option: [{ value: hasNone }],
  }
}

/** Merges the form's changes into the newest saved answers. "None of the above" is sent exactly when no diagnosis is left. */
export async function withNewest(
  before: FamilyQuestionnaireAnswers[], now: FamilyQuestionnaireAnswers, load: () => Promise<FamilyQuestionnaire>,
): Promise<FamilyQuestionnaireAnswers> {
  const answers = await overNewest(before, now, async () => {
    const { questionnaire } = await load()
    return answersOf(categoriesOf(questionnaire), !!questionnaire.none_option.answer.current_value, questionnaire)
  })
  return { ...answers, none_option: [{ value: !answers.diseases.length && !answers.other_diseases.length }] }
}
