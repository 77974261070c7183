import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { isAsked, isEmpty, momentOf, timedAt, totalOf } from './quiz'
import type { Answers, Asked } from './quiz'

/** Errors by question, for answers that don't fit together. */
export type Problems = Record<string, string | undefined>
type Rule = (questions: Asked[], answers: Answers) => Problems

const TALLEST = 100
const [SLEEP, WAKE, IN_BED] = ['3902', '3903', '3905']

/** The night that the times are about: the last one that began before they were entered. */
function nightOf(answers: Answers) {
  const [sleep, wake] = [momentOf(SLEEP, answers), momentOf(WAKE, answers)]
  if (!sleep.isBefore(wake)) sleep.subtract(1, 'day')
  else if (timedAt(answers).isBefore(sleep)) {
    sleep.subtract(1, 'day')
    wake.subtract(1, 'day')
  }
  return { sleep, wake }
}

export const sleepTimes: Rule = (questions, answers) => {
  if (isEmpty(answers[SLEEP]) || isEmpty(answers[WAKE])) return {}
  const { sleep, wake } = nightOf(answers)
  const duration = questions.find(({ key }) => key === IN_BED)
  const inBed = duration && totalOf(duration, answers[IN_BED])
  return {
    // Compared with the current time: a time that was rounded up becomes valid a moment later.
    [WAKE]: moment().isBefore(wake) ? translate('Time should not be greater than current time.') : undefined,
    [IN_BED]: inBed === 0 ? translate('Please select a valid duration.')
      : inBed && inBed > wake.diff(sleep, 'minutes') ? translate('Time in bed should be between sleep time and wake up time.') : undefined,
  }
}

const heights: Rule = (questions, answers) => Object.fromEntries(questions
  .filter(({ answer, is_height_dropdown, is_height_question }) => is_height_dropdown || (is_height_question && answer.type === 'integer'))
  .map((question) => {
    const inches = totalOf(question, answers[question.key])
    const isWrong = inches !== undefined && (inches < 1 || inches > (question.max ?? TALLEST))
    return [question.key, isWrong ? translate('Height must be between 1 inch and 8 feet 4 inches.') : undefined]
  }))

/** A question about medicines without any to tick: members have to add one first. */
const medicines: Rule = (questions, answers) => Object.fromEntries(questions
  .filter((question) => question.answer.type === 'multi-choice' && question.editable !== false && !question.answer.options?.length
    && isAsked(question, answers))
  .map(({ key }) => [key, translate('Add a medication')]))

const rules: Record<string, Rule | undefined> = { 'daily-sleep-check-in-survey': sleepTimes, 'dyslipidemia-four-survey': medicines }
export const problemsOf = (quiz: string, questions: Asked[], answers: Answers): Problems =>
  ({ ...heights(questions, answers), ...rules[quiz]?.(questions, answers) })

/** Adds the dates to the times in a sleep check-in. */
export function withMoments(quiz: string, body: Record<string, unknown>, answers: Answers) {
  if (quiz !== 'daily-sleep-check-in-survey' || isEmpty(answers[SLEEP]) || isEmpty(answers[WAKE])) return body
  const { sleep, wake } = nightOf(answers)
  return { ...body, [SLEEP]: sleep.toISOString(), [WAKE]: wake.toISOString() }
}
