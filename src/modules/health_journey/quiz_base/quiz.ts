import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import type { Id } from '@/shared/questionnaire/records'
import type { EntryRow } from '../quiz_forms/records'

export type QuizKind = 'date' | 'phone' | 'time' | 'drop-down' | 'single-drop-down' | 'boolean' | 'slider-widget' | 'choice'
  | 'display-for-choice' | 'multi-choice' | 'integer' | 'decimal' | 'text' | 'email' | 'data' | 'text-for-choice'

export interface QuizOption {
  id: Id
  display_text: string
  // The fields from here on describe one part of an answer such as "5 ft 10 in".
  priority?: number
  field?: string
  placeholder?: string
  min?: number
  max?: number
}
export interface QuizCondition {
  is_dependency?: true
  question_id: Id
  value: { type: string, options?: Stored[], range_start?: number, range_end?: number }
}
export interface QuizConditions { dependent_on_operator?: string, dependency_data?: (QuizCondition | QuizConditions)[] }

export interface QuizQuestion {
  text: string
  section_text?: string
  message?: string
  /** False: the answer comes from the member's records. */
  editable?: boolean
  required?: boolean
  placeholder?: string
  display_page?: number
  pre_fill_question?: boolean
  dependent_on?: QuizCondition[] | QuizConditions
  dependent_on_operator?: string
  is_height_question?: boolean
  is_height_dropdown?: boolean
  is_duration_question?: boolean
  is_weight_question?: boolean
  max_age_validation_required?: boolean
  /** The greatest height, in inches. */
  max?: number
  slider_options?: { options?: { floor?: number, ceil?: number }, leftLabel?: string, rightLabel?: string }
  category_number?: number
  risk_answers?: unknown[]
  scores?: number | string
  add_medication?: boolean
  condition_id?: Id
  show_add_doctor?: boolean
  answer: {
    type: QuizKind
    options?: QuizOption[]
    /** The answer on record. */
    current_value?: unknown
    default_value?: unknown
    display_value?: string
    min?: number
    max?: number
    scores?: Record<string, number | undefined>
    /** An option that excludes all others, such as "None". */
    exclusive_option?: Id
  }
}
export interface QuizDefinition {
  completed?: boolean
  is_challenge_eligible?: boolean
  survey_name?: string
  survey_description?: string
  survey_footer_text?: string
  /** Question ids are texts, not numbers. */
  has_unique_question_ids?: boolean
  sort_by?: string
  pre_fill_answers?: number
  pre_fill_via_challenge?: number
  redirect_question_list?: { question_id: Id, answer: Stored[] }[]
  quiz_data: Record<string, QuizQuestion>
}

type Stored = Id | boolean
/** Parts of one answer, such as feet and inches. */
export type Parts = Record<string, number | undefined>
export type DiseaseRow = EntryRow<{ id: Id, value: Id }>
/** An answer in the form. Days are "2027-01-05", times "22:30:00", several ticks a list. */
export type Answer = Stored | Id[] | Parts | DiseaseRow[] | null | undefined
export type Answers = Record<string, Answer>
export interface Asked extends QuizQuestion { key: string }

/** Key of the diseases in the telehealth partner's quiz. */
export const DISEASES = 'hld_data'

const { ISO_DATE_FORMAT, MEDICATION_QUESTION_ID, PRE_FILL_SURVEY, SHORT_TIME_FORMAT, TIME_FORMAT } = OV_CONSTANTS
const CHOSEN: QuizKind[] = ['choice', 'display-for-choice', 'single-drop-down']
const SHOWN_ONLY: QuizKind[] = ['data', 'text-for-choice']
const INCHES_IN_FOOT = 12
const MINUTES_IN_HOUR = 60

export const questionsOf = ({ quiz_data, sort_by }: QuizDefinition): Asked[] => {
  const placeOf = (question: Asked) => question[(sort_by || 'key') as keyof Asked] as string | number
  return Object.entries(quiz_data).filter(([key]) => key !== DISEASES).map(([key, question]) => ({ ...question, key }))
    .sort((one, other) => String(placeOf(one)).localeCompare(String(placeOf(other)), 'en', { numeric: !!sort_by }))
}

/** False and 0 are answers. */
export const isEmpty = (value: unknown) => value === undefined || value === null || value === ''
  || (typeof value === 'object' && !Object.values(value).some((part) => part !== undefined && part !== null && part !== ''))

/** Answers to yes-or-no questions may come as "false" or "0". */
export const isYes = (value: unknown) => !!value && !['false', '0', 'no'].includes(String(value).toLowerCase())

// Answers of several parts

const part = (field: string, placeholder: string, max: number): QuizOption => ({ id: field, display_text: '', field, placeholder, min: 0, max })
const HEIGHT = [part('height_feet', 'Ft.', 8), part('height_inch', 'Inches', INCHES_IN_FOOT - 1)]

/** The dropdowns of an answer such as feet and inches. */
export function partsOf({ answer, is_height_question }: QuizQuestion): QuizOption[] | undefined {
  if (answer.type === 'integer' && is_height_question) return HEIGHT
  return answer.type === 'drop-down' ? [...answer.options ?? []].sort((a, b) => (a.priority ?? 0) - (b.priority ?? 0)) : undefined
}
const ratioOf = ({ answer, is_duration_question, is_height_dropdown }: QuizQuestion) =>
  is_duration_question ? MINUTES_IN_HOUR : is_height_dropdown || answer.type === 'integer' ? INCHES_IN_FOOT : undefined

/** The answer in inches or minutes. Undefined until all parts are chosen. */
export function totalOf(question: QuizQuestion, answer: Answer): number | undefined {
  const values = partsOf(question)?.map(({ field }) => (answer as Parts | undefined)?.[field!])
  const [whole, rest] = values ?? []
  return values?.length && values.every((value) => value !== undefined) ? Number(whole) * (ratioOf(question) ?? 1) + Number(rest ?? 0) : undefined
}

function splitIntoParts(question: QuizQuestion, value: unknown): Parts {
  const ratio = ratioOf(question)
  const values = ratio ? [Number(value) / ratio, Number(value) % ratio].map(Math.floor) : [value].flat().map(Number)
  return Object.fromEntries(partsOf(question)!.map(({ field }, place) => [field!, values[place]]))
}

// What the member answered before

/** Reads a time such as "22:30:00", or an ISO date with a time. */
export const timeOf = (value: unknown, format: string = TIME_FORMAT) =>
  toDay(moment(String(value), [moment.ISO_8601, TIME_FORMAT, SHORT_TIME_FORMAT]))?.format(format)

function read(question: QuizQuestion, value: unknown): Answer {
  const { options = [], type } = question.answer
  const idOf = (chosen: unknown) => options.find(({ id }) => isSameId(id, chosen))?.id
  if (isEmpty(value)) return undefined
  if (partsOf(question)) return splitIntoParts(question, value)
  if (type === 'multi-choice') return [value].flat().map(idOf).filter((id) => id !== undefined)
  if (CHOSEN.includes(type)) return idOf(value)
  if (type === 'boolean') return isYes(value)
  if (type === 'date') return toDay(String(value))?.format(ISO_DATE_FORMAT)
  if (type === 'time') return timeOf(value)
  return ['integer', 'decimal', 'slider-widget'].includes(type) ? Number(value) : value as Answer
}

/** The earlier answers to fill in again: all, some or none, depending on `mode`. */
export function earlierAnswers(questions: Asked[], mode?: number): Answers {
  const isShown = ({ answer, pre_fill_question }: Asked) => answer.type !== 'data' && (mode === PRE_FILL_SURVEY.PRE_FILL_ALL_QUESTIONS
    || (mode === PRE_FILL_SURVEY.PRE_FILL_SOME_QUESTIONS && !!pre_fill_question))
  return Object.fromEntries(questions.flatMap((question) => {
    const { current_value, default_value, type } = question.answer
    const value = type === 'slider-widget' ? current_value ?? default_value : isShown(question) ? current_value : undefined
    const answer = read(question, value)
    return isEmpty(answer) ? [] : [[question.key, answer]]
  }))
}

/** A draft without what can't be chosen any more, such as a medicine that the member has removed since. */
export const fittingAnswers = (questions: Asked[], answers: Answers): Answers => ({
  ...answers, ...Object.fromEntries(questions.filter(({ answer: { type }, key }) => key in answers && [...CHOSEN, 'multi-choice'].includes(type))
    .map((question) => [question.key, read(question, answers[question.key])])),
})

/**
 * Answers on record: if they change, the draft is dropped. Those from
 * other records don't count, as the quiz links to where members edit them.
 */
export const answersOnRecord = (questions: Asked[]) => questions
  .filter(({ add_medication, answer, editable, key, show_add_doctor }) => editable !== false && !SHOWN_ONLY.includes(answer.type)
    && !add_medication && key !== MEDICATION_QUESTION_ID && !show_add_doctor)
  .map(({ answer, key }): [Id, unknown] => [key, answer.current_value])

// Questions that depend on other answers

function holds({ question_id, value }: QuizCondition, answers: Answers) {
  const answer = answers[question_id]
  if (isEmpty(answer)) return false
  if (value.type === 'range') return Number(answer) >= (value.range_start ?? -Infinity) && Number(answer) <= (value.range_end ?? Infinity)
  return value.type === 'multiple' && !!value.options?.some((option) =>
    Array.isArray(answer) ? answer.map(String).includes(String(option)) : option === answer)
}
const joined = (operator: string | undefined, results: boolean[]) =>
  operator === 'or' ? results.some(Boolean) : results.every(Boolean)
const allHold = ({ dependency_data = [], dependent_on_operator }: QuizConditions, answers: Answers): boolean => joined(
  dependent_on_operator, dependency_data.map((item) => 'question_id' in item ? holds(item, answers) : allHold(item as QuizConditions, answers)))

export function isAsked({ dependent_on = [], dependent_on_operator }: QuizQuestion, answers: Answers) {
  if (!Object.keys(dependent_on).length) return true
  return Array.isArray(dependent_on)
    ? joined(dependent_on_operator, dependent_on.map((condition) => holds(condition, answers))) : allHold(dependent_on, answers)
}

/** Deletes the answers to questions that no longer show, which may hide further questions. */
export function forgetUnasked(questions: Asked[], answers: Answers) {
  const gone = questions.filter((question) => answers[question.key] !== undefined && !isAsked(question, answers))
  for (const { key } of gone) delete answers[key]
  if (gone.length) forgetUnasked(questions, answers)
}

/** Whether a question still needs its answer, as its field does. Without any to choose from it needs none. */
export const isMissing = ({ answer: { options = [], type }, editable, key, required }: Asked, answers: Answers) =>
  editable !== false && !SHOWN_ONLY.includes(type) && isEmpty(answers[key]) && (required || type.endsWith('drop-down'))
  && (options.length > 0 || ![...CHOSEN, 'multi-choice', 'drop-down'].includes(type))

/** Read-only questions only show if members can edit the answer in their records (`editable: false`). */
const isForMember = ({ answer, editable }: Asked) => editable === false || !SHOWN_ONLY.includes(answer.type)
/** The questions that show, page by page. Pages without any are left out. */
export function pagesOf(questions: Asked[], answers: Answers, isPaged = false): Asked[][] {
  const pages = new Map<number, Asked[]>()
  for (const question of questions.filter((one) => isForMember(one) && isAsked(one, answers))) {
    const page = isPaged ? question.display_page ?? 1 : 1
    pages.set(page, [...pages.get(page) ?? [], question])
  }
  return [...pages].sort(([one], [other]) => one - other).map(([, asked]) => asked)
}

// What is sent

/** When a time was last entered. Times belong to that day, even if they are sent later. */
export const TIMED_AT = 'timed_at'
export const timedAt = (answers: Answers) => moment(answers[TIMED_AT] as string | undefined)
export const momentOf = (key: string, answers: Answers) =>
  moment(`${timedAt(answers).format(ISO_DATE_FORMAT)}T${answers[key] as string}`)

function written(question: Asked, answers: Answers) {
  const { answer: { type }, key } = question
  const answer = answers[key]
  const parts = partsOf(question)
  if (parts) return ratioOf(question) ? totalOf(question, answer) : parts.map(({ field }) => (answer as Parts)[field!])
  if (type === 'multi-choice') return (answer as Id[]).map(String)
  if (type === 'time') return momentOf(key, answers).toISOString()
  return answer
}

/** The answers by question. `reset_list` names questions whose earlier answers the server clears. */
export function bodyOf({ has_unique_question_ids }: QuizDefinition, questions: Asked[], answers: Answers) {
  const given = questions.filter(({ key }) => !isEmpty(answers[key]))
  const idOf = (key: string) => has_unique_question_ids ? key : Number(key) || key
  const gone = questions.flatMap((question) => {
    const { answer: { type }, editable, key } = question
    const isUnticked = type === 'multi-choice' && editable !== false && isEmpty(answers[key])
    if (isUnticked || !isAsked(question, answers)) return idOf(key)
    return key in answers && isEmpty(answers[key]) ? key : []
  })
  return {
    ...Object.fromEntries(given.map((question) => [question.key, written(question, answers)])),
    ...gone.length && { reset_list: gone },
  }
}
