import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import type { MenuOptions, PreVisitRegistration } from './preVisitRecords'

const { DROPDOWN_MENU_MAPPING: LISTS, UNITED_STATES_CODE } = OV_CONSTANTS
export const ENGLISH = 'ENG'
const SPANISH = 'SPA'
export const SELF = 'SE'
/** Beside `SELF` nobody else may be named. */
export const NO_GUARANTOR = { guarantor_first_name: undefined, guarantor_last_name: undefined }

export interface Choice { id: string, text: string }

/** The codes that most members choose come first. */
export function choicesOf({ mapping }: MenuOptions, list: string, first: string[] = []): Choice[] {
  const all = Object.entries(mapping?.[list] ?? {}).map(([id, text]) => ({ id, text: toTitleCase(text) }))
  const isFirst = ({ id }: Choice) => first.includes(id)
  return [...all.filter(isFirst), ...all.filter((one) => !isFirst(one))]
}

export const preVisitChoices = (options: MenuOptions) => ({
  language: choicesOf(options, LISTS.LANGUAGE, [ENGLISH, SPANISH]), country: choicesOf(options, LISTS.COUNTRY, [UNITED_STATES_CODE]),
  marital: choicesOf(options, LISTS.MARITAL_STATUS), employment: choicesOf(options, LISTS.EMPLOYMENT_STATUS),
  relation: choicesOf(options, LISTS.RELATION_TO_GURANTOR), student: choicesOf(options, LISTS.STUDENT_STATUS),
})
export type PreVisitChoices = ReturnType<typeof preVisitChoices>

/** The answers in words, to be looked over. What was not answered is left out. */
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
