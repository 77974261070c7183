import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { Orvia } from '@/core/orvia'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import type {
  Id, LinkedSection, QuestionnaireAnswersBody, QuestionnaireDetail, QuestionnaireQuestion,
} from './records'

export type QuestionKind = 'multi_select' | 'multi_choice' | 'boolean' | 'single_line_text' | 'phone' | 'email'
  | 'multi_line_text' | 'date' | 'datetime' | 'numeric' | 'decimal' | 'time' | 'ref_multi_choice' | 'ref_multi_select'
/** By question: the ids of what was chosen, or the one value that was typed, as the platform writes it. */
export type Answers = Record<number, Id[]>
interface QuestionPage { section?: LinkedSection, questions: QuestionnaireQuestion[] }

const { ISO_DATE_FORMAT, ISO_DATETIME_FORMAT, TIME_FORMAT } = OV_CONSTANTS

/** The kind of a question, which the platform sends as a number. */
export function kindOf({ question_type }: QuestionnaireQuestion) {
  const codes = Orvia.rootScope.QUESTIONNAIRE_CONSTANTS?.member_question_types ?? {}
  return Object.keys(codes).find((kind) => isSameId(codes[kind], question_type)) as QuestionKind | undefined
}

/** The platform marks the member's local time as UTC, so the mark is dropped. */
const inOwnTime = (text: string) => toDay(text.replace(/(Z|\+00:?00)$/, ''))
const READ: Partial<Record<QuestionKind, (text: string) => string | undefined>> = {
  date: (text) => inOwnTime(text)?.format(ISO_DATE_FORMAT),
  datetime: (text) => inOwnTime(text)?.format(ISO_DATETIME_FORMAT),
  time: (text) => toDay(moment.utc(text, TIME_FORMAT))?.format(TIME_FORMAT),
}

/** The chosen answers that still exist. Ids may come as texts. */
export const stillOffered = ({ answers = [] }: Pick<QuestionnaireQuestion, 'answers'>, chosen: Id[]) =>
  answers.filter(({ id }) => chosen.map(String).includes(String(id))).map(({ id }) => id)

function earlierAnswer(question: QuestionnaireQuestion): Id[] {
  const isSeveral = kindOf(question)?.endsWith('multi_select')
  const values = (question.current_value ?? []).slice(0, isSeveral ? undefined : 1).map(String).filter(Boolean)
  if (question.answers?.length) return stillOffered(question, values)
  const read = READ[kindOf(question)!] ?? ((text) => text)
  return values.map(read).filter((value) => value !== undefined)
}
export const earlierAnswers = ({ is_pre_filled, questions }: QuestionnaireDetail): Answers => Object.fromEntries(
  (is_pre_filled ? questions : []).map((question) => [question.id, earlierAnswer(question)] as const)
    .filter(([, answer]) => answer.length))

/** Some questions are only asked after certain answers to others. */
export function isAsked(
  { dependent_operator, questions_dependent_on: conditions = [] }: QuestionnaireQuestion, answers: Answers,
) {
  const met = conditions.filter(({ subsisting_question, dependent_answer }) =>
    answers[subsisting_question.id]?.some((id) => isSameId(id, dependent_answer.id)))
  const needsAll = isSameId(dependent_operator, Orvia.rootScope.QUESTIONNAIRE_CONSTANTS?.dependency_operators?.AND)
  return !conditions.length || (needsAll ? met.length === conditions.length : met.length > 0)
}

/** Answers without text can't be chosen. */
export const choicesOf = ({ answers = [] }: QuestionnaireQuestion) => answers.filter(({ answer }) => String(answer ?? ''))
const CHOSEN: (QuestionKind | undefined)[] = ['multi_select', 'multi_choice', 'boolean', 'ref_multi_choice', 'ref_multi_select']
/** Whether a question still needs its answer. Without any to choose from it needs none. */
export function isMissing(question: QuestionnaireQuestion, answers: Answers) {
  const kind = kindOf(question)
  return !!kind && !question.is_optional && !answers[question.id]?.length && (!CHOSEN.includes(kind) || choicesOf(question).length > 0)
}

/** The answers that the questions still allow: editors take some out, and members remove records. */
export const fittingAnswers = ({ questions }: QuestionnaireDetail, answers: Answers): Answers => Object.fromEntries(
  questions.filter(({ id }) => answers[id]).map((question) =>
    [question.id, CHOSEN.includes(kindOf(question)) ? stillOffered(question, answers[question.id]!) : answers[question.id]!]))

/** What to know about the answers, each message once. */
export const messagesOf = (answers: { message?: string | null }[]) => [...new Set(answers.flatMap(({ message }) => message || []))]

/** Removes answers to questions that are no longer asked, which may hide further questions. */
export function forgetUnasked(questionnaire: QuestionnaireDetail, answers: Answers) {
  const gone = questionnaire.questions.filter((question) => answers[question.id] && !isAsked(question, answers))
  for (const { id } of gone) delete answers[id]
  if (gone.length) forgetUnasked(questionnaire, answers)
}

/** A page for each section, or for so many questions as the questionnaire allows. */
export function pagesOf(
  { linked_sections = [], max_questions_per_page: size, questions, sections_applied }: QuestionnaireDetail,
  answers: Answers,
): QuestionPage[] {
  const asked = questions.filter((question) => isAsked(question, answers))
  if (sections_applied && linked_sections.length) {
    return linked_sections.map((linked) => ({
      section: linked, questions: asked.filter(({ section }) =>
        isSameId(section?.section.id, linked.section.id) && isSameId(section?.priority, linked.priority)),
    }))
  }
  const [section] = linked_sections
  const count = size ? Math.ceil(asked.length / size) || 1 : 1
  return Array.from({ length: count }, (_, page) =>
    ({ section, questions: size ? asked.slice(page * size, (page + 1) * size) : asked }))
}

/** Ticks or unticks an answer. An exclusive one unticks all others. */
export function toggled({ answers = [] }: QuestionnaireQuestion, chosen: Id[], id: Id): Id[] {
  if (chosen.includes(id)) return chosen.filter((one) => one !== id)
  const exclusive = answers.filter(({ is_exclusive }) => is_exclusive).map((answer) => answer.id)
  return exclusive.includes(id) ? [id] : [...chosen.filter((one) => !exclusive.includes(one)), id]
}

const WRITTEN: Partial<Record<QuestionKind, (value: Id) => Id>> = {
  multi_select: String, ref_multi_select: String, numeric: Number, decimal: Number,
}
export const bodyOf = ({ questions }: QuestionnaireDetail, answers: Answers): QuestionnaireAnswersBody => ({
  quiz_data: questions.filter(({ id }) => answers[id])
    .map((question) => ({ question: question.id, answers: answers[question.id]!.map(WRITTEN[kindOf(question)!] ?? ((value) => value)) })),
})
