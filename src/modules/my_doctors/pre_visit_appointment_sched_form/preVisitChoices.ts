import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import type { MenuOptions, PreVisitRegistration } from './preVisitRecords'

const { DROPDOWN_MENU_MAPPING: LISTS, UNITED_STATES_CODE } = OV_CONSTANTS
export const ENGLISH = 'ENG'
const SPANISH = 'SPA'
export const SELF = 'SE'
/** Clears the guarantor's name when the patient is the guarantor. */
export const NO_GUARANTOR = { guarantor_first_name: undefined, guarantor_last_name: undefined }

export interface Choice { id: string, text: string }

export const choicesOf = ({ mapping }: MenuOptions, list: string): Choice[] =>
  Object.entries(mapping?.[list] ?? {}).map(([id, text]) => ({ id, text }))

export function preVisitChoices(options: MenuOptions) {
  /** The choices of a list in title case. The codes in `first` come first. */
  function titled(list: string, first: string[] = []) {
    const all = choicesOf(options, list).map(({ id, text }) => ({ id, text: toTitleCase(text) }))
    const isFirst = ({ id }: Choice) => first.includes(id)
    return [...all.filter(isFirst), ...all.filter((one) => !isFirst(one))]
  }
  return {
    language: titled(LISTS.LANGUAGE, [ENGLISH, SPANISH]), country: titled(LISTS.COUNTRY, [UNITED_STATES_CODE]),
    marital: titled(LISTS.MARITAL_STATUS), employment: titled(LISTS.EMPLOYMENT_STATUS),
    relation: titled(LISTS.RELATION_TO_GURANTOR), student: titled(LISTS.STUDENT_STATUS),
  }
}
export type PreVisitChoices = ReturnType<typeof preVisitChoices>

/** The answers as text, for the review. Unanswered questions are left out. */
export function answersInWords(answers: PreVisitRegistration, choices: PreVisitChoices): { label: string, value: string }[] {
  const textOf = (list: Choice[], code?: string) => list.find(({ id }) => id === String(code))?.text
  const { guarantor_first_name, guarantor_last_name, interpreter, relation_to_guarantor, student } = answers
  const rows: [label: string, value?: string][] = [
    ['Employment status', textOf(choices.employment, answers.employment_status)],
    student ? ['Student status', textOf(choices.student, student)] : ['Student', translate('No')],
    ['Marital status', textOf(choices.marital, answers.marital_status)],
    ['Language', textOf(choices.language, answers.language)],
    ['Interpreter needed', interpreter && translate(interpreter === 'Y' ? 'Yes' : 'No')],
    ['Country of origin', textOf(choices.country, answers.country_of_origin)],
    ['Patient relation to guarantor', textOf(choices.relation, relation_to_guarantor)],
    ['Guarantor\'s name', relation_to_guarantor !== SELF && guarantor_first_name && guarantor_last_name
      ? `${guarantor_first_name} ${guarantor_last_name}` : undefined],
  ]
  return rows.flatMap(([label, value]) => value ? { label, value } : [])
}
