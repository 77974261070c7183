import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { isTypedAtStake } from '@/core/askToLeave'
import { sending } from '@/core/sending/sending'
import moment from '@/core/texts/moment'
import '@/services'
import { covidAdviceFor } from './covidAdvice'
import { bodyOf, earlierAnswers, fittingAnswers, forgetUnasked, isAsked, isMissing, pagesOf, questionsOf, TIMED_AT } from './quiz'
import type { Answers, QuizCondition, QuizDefinition, QuizKind, QuizQuestion } from './quiz'
import { hasApneaRisk, needsDoctorForMood } from './quizResults'
import { problemsOf, withMoments } from './quizRules'
import { noneOf, shownAnswer } from './shownAnswers'
import { useQuiz } from './useQuiz'

const question = (type: QuizKind, { answer, ...more }: Partial<Omit<QuizQuestion, 'answer'>> & { answer?: object } = {}): QuizQuestion =>
  ({ text: '', ...more, answer: { type, ...answer } })
const when = (question_id: number, value: QuizCondition['value']): QuizCondition => ({ is_dependency: true, question_id, value })
const is = (id: number, ...options: (number | boolean)[]) => when(id, { type: 'multiple', options })
const options = (...ids: (number | string)[]) => ({ options: ids.map((id) => ({ id, display_text: `${id}` })) })
const parts = (first: string, second: string) => ({
  options: [{ id: 2, display_text: '', field: second, priority: 2 }, { id: 1, display_text: '', field: first, priority: 1 }],
})

test.each<[string, Partial<QuizQuestion>, Answers, boolean]>([
  ['one of two will do', { dependent_on: [is(1, 5), is(2, 6)], dependent_on_operator: 'or' }, { 1: 9, 2: 6 }, true],
  ['both are needed', { dependent_on: [is(1, 5), is(2, 6)] }, { 1: 9, 2: 6 }, false],
  ['"no" is an answer', { dependent_on: [is(1, false)] }, { 1: false }, true],
  ['one tick among several', { dependent_on: [is(1, 5)] }, { 1: [4, 5] }, true],
  ['the end of a range', { dependent_on: [when(1, { type: 'range', range_start: 18, range_end: 65 })] }, { 1: 65 }, true],
  ['a range without an end', { dependent_on: [when(1, { type: 'range', range_start: 65 })] }, { 1: 80 }, true],
  ['no answer yet', { dependent_on: [when(1, { type: 'range', range_start: 0, range_end: 65 })] }, {}, false],
  ['conditions in conditions', {
    dependent_on: { dependent_on_operator: 'or', dependency_data: [{ dependent_on_operator: 'or', dependency_data: [] }, is(1, 5)] },
  }, { 1: 5 }, true],
])('a question comes up: %s', (_, asked, answers, isShown) => {
  expect(isAsked(question('text', asked), answers)).toBe(isShown)
})

const definition: QuizDefinition = {
  quiz_data: {
    1: question('boolean'), 2: question('choice', { dependent_on: [is(1, true)], answer: options(5, 6), display_page: 2 }),
    3: question('text', { dependent_on: [is(2, 5)], display_page: 3 }), 4: question('multi-choice', { answer: options(7, 8) }),
    5: question('integer', { is_height_question: true }), 6: question('drop-down', { is_duration_question: true, answer: parts('hours', 'minutes') }),
    7: question('time'), 8: question('date'), 9: question('decimal'), 10: question('drop-down', { answer: parts('left', 'right') }), 11: question('data', { display_page: 4 }),
    12: question('multi-choice', { editable: false }), 13: question('text-for-choice'),
  },
}
const questions = questionsOf(definition)

test('questions that go take their answers and their pages along, and the server clears them', () => {
  const answers: Answers = { 1: true, 2: 5, 3: 'Knee', 4: [] }
  expect(pagesOf(questions, answers, true).map((page) => page[0]!.key)).toEqual(['1', '2', '3'])
  answers[1] = false
  forgetUnasked(questions, answers)
  expect(answers).toEqual({ 1: false, 4: [] })
  expect(pagesOf(questions, answers, true)).toHaveLength(1)
  expect(bodyOf(definition, questions, { ...answers, 9: '' })).toEqual({ 1: false, reset_list: [2, 3, 4, '9'] })
})

test('answers come back in the form in which they are asked, and go out as they came', () => {
  const onRecord = { 1: false, 4: ['8'], 5: 70.9, 6: 450, 8: '2020-02-29', 9: 1.5, 13: 'gold' }
  const known = questions.map((one) => ({ ...one, answer: { ...one.answer, current_value: onRecord[one.key as never] } }))
  const answers = earlierAnswers(known, 1)
  expect(answers).toMatchObject({ 1: false, 4: [8], 5: { height_feet: 5, height_inch: 10 }, 6: { hours: 7, minutes: 30 } })
  expect(bodyOf(definition, questions, answers)).toMatchObject({ ...onRecord, 5: 70 })
  expect(bodyOf(definition, questions, { 10: { right: 2, left: 1 } })).toMatchObject({ 10: [1, 2] })
  expect(earlierAnswers(known)).toEqual({})
  // Answers from the member's other records are neither sent nor cleared.
  const allergies = questions.filter(({ key }) => key === '12').map((one) => ({ ...one, answer: { ...one.answer, current_value: [{ name: 'Penicillin' }] } }))
  expect(bodyOf(definition, allergies, earlierAnswers(allergies, 1))).toEqual({})
})

test('a draft loses what can’t be chosen any more, such as a medicine that was removed', () => {
  const asked = questionsOf({ quiz_data: { 1: question('multi-choice', { answer: options(62) }), 2: question('choice', { answer: options(21) }), 3: question('text') } })
  expect(fittingAnswers(asked, { 1: [61, 62], 2: 22, 3: 'Gum' })).toEqual({ 1: [62], 3: 'Gum' })
})

test('risks follow from the answers', () => {
  const risk = (category_number: number) => ({ category_number, risk_answers: [true], scores: 1 })
  const sleep = questionsOf({
    quiz_data: {
      1: question('boolean', risk(1)), 2: question('boolean', risk(1)), 3: question('boolean', risk(3)),
      4: question('boolean', { ...risk(1), scores: undefined }),
      1712: question('integer', { is_height_question: true }), 1713: question('integer'),
    },
  })
  const tired = { 1: true, 2: true, 4: true, 1712: { height_feet: 5, height_inch: 10 } }
  expect(hasApneaRisk(sleep, { ...tired, 1713: 210 })).toBe(true)
  expect(hasApneaRisk(sleep, { ...tired, 1713: 200 })).toBe(false)
  expect(hasApneaRisk(sleep, { ...tired, 3: true })).toBe(true)

  const mood = (first: number, second?: number) => needsDoctorForMood({
    '7c583dfa-a039-11ea-93d9-485f9982f5ab': first, '00e3a33e-a03a-11ea-93d9-485f9982f5ab': second })
  expect([mood(1, 1), mood(1, 0), mood(3)]).toEqual([true, false, false])
})

const [EXPOSURE, SYMPTOMS, CONDITIONS, BREATHING, MILD] = [
  '58f2aa8e-77ea-11ea-b804-485f9982f5ab', '5f603606-7a43-11ea-8d46-485f9982f5ab', '70840134-77ea-11ea-b804-485f9982f5ab',
  'aa70c590-780c-11ea-b804-485f9982f5ab', 'b111f0a6-7a49-11ea-8d46-485f9982f5ab',
] as const
test.each<[Answers, ReturnType<typeof covidAdviceFor>]>([
  [{ [EXPOSURE]: [134], [CONDITIONS]: 'none_of_the_above', [SYMPTOMS]: [138] }, 'selfCare'],
  [{ [EXPOSURE]: [134], [SYMPTOMS]: [138] }, 'watch'],
  [{ [EXPOSURE]: [133], [MILD]: [154] }, 'monitor'],
  [{}, 'seekCare'],
  [{ [SYMPTOMS]: [138], [BREATHING]: 'trouble_in_breathing' }, 'seekCare'],
  [{ [EXPOSURE]: [134], [BREATHING]: 'cannot_talk' }, 'emergency'],
  [{ [BREATHING]: 'cannot_talk' }, 'exposed'],
])('%j leads to %s', (answers, advice) => {
  expect(covidAdviceFor(answers)).toBe(advice)
})

afterEach(() => { vi.useRealTimers() })
test.each([
  ['10:00', '23:00:00', '07:00:00', 8, 30, '3905'], ['10:00', '23:00:00', '07:00:00', 8, 0, undefined],
  ['03:00', '01:00:00', '07:00:00', 5, 0, '3903'], ['10:00', '23:00:00', '07:00:00', 0, 0, '3905'],
  ['07:01', '23:00:00', '07:00:00', 8, 0, undefined, '06:58'],
])('at %s, asleep from %s to %s, %s h %s in bed', (now, from, to, hours, minutes, wrong, told = now) => {
  vi.useFakeTimers({ now: new Date(`2027-01-05T${now}`) })
  const night = questionsOf({ quiz_data: { 3905: question('drop-down', { is_duration_question: true, answer: parts('hours', 'minutes') }) } })
  const problems = problemsOf('daily-sleep-check-in-survey', night, { 3902: from, 3903: to, 3905: { hours, minutes }, [TIMED_AT]: `2027-01-05T${told}` })
  expect(Object.keys(problems).filter((key) => problems[key])).toEqual(wrong ? [wrong] : [])
})

test('whoever was too early may send the same wake-up time once it has come', async () => {
  vi.useFakeTimers({ now: new Date('2027-01-05T06:58') })
  const load = async () => ({ quiz_data: { 3902: question('time'), 3903: question('time') } })
  const quiz = effectScope().run(() => useQuiz('daily-sleep-check-in-survey', load, sending(() => undefined), {}))!
  await vi.advanceTimersByTimeAsync(0)
  Object.assign(quiz.answers, { 3902: '23:00:00', 3903: '07:00:00' })
  expect(quiz.problems[3903]).toBeTruthy()
  await vi.advanceTimersByTimeAsync(3 * 60_000)
  expect(quiz.problems[3903]).toBeUndefined()
})

test('answers that depend on a number stay while that is typed, and go once its field is left', async () => {
  const quiz_data = { 1: question('integer'), 2: question('text', { dependent_on: [when(1, { type: 'range', range_start: 10 })] }) }
  const quiz = effectScope().run(() => useQuiz('smoking', async () => ({ quiz_data }), sending(() => undefined), {}))!
  await vi.waitFor(() => expect(quiz.pages).toHaveLength(1))
  const type = async (number: number) => {
    quiz.answers[1] = number
    await nextTick()
  }
  await type(20)
  quiz.answers[2] = 'Gum'
  await type(2)
  await type(25)
  expect(quiz.answers[2]).toBe('Gum')
  await type(2)
  quiz.forget()
  expect(quiz.answers).toEqual({ 1: 2 })
})

test('in a dialog, words on the page before are a loss, a rating isn\'t, and nothing is once it was sent', async () => {
  const dialog = {}
  const quiz_data = { 1: question('slider-widget'), 2: question('text', { display_page: 2 }), 3: question('choice', { display_page: 3 }) }
  const quiz = effectScope().run(() => useQuiz('nps-survey', async () => ({ quiz_data }), sending(() => undefined), { dialog, isPaged: true }))!
  await vi.waitFor(() => expect(quiz.pages).toHaveLength(3))
  const asks = (change: object) => {
    Object.assign(quiz.answers, change)
    return isTypedAtStake(dialog)
  }
  expect([asks({ 1: 9 }), asks({ 2: 'It is slow' }), asks({ 2: '' }), asks({ 2: 'It is slow' })]).toEqual([false, true, false, true])
  quiz.turnTo(3, 'answers')
  expect(isTypedAtStake(dialog)).toBe(false)
})

test('a night stays the one that was told of, though the answers go out days later', () => {
  const told = { 3902: '22:30:00', 3903: '06:45:00', [TIMED_AT]: '2027-01-05T08:00' }
  const at = (time: string) => moment(time).toISOString()
  expect(withMoments('daily-sleep-check-in-survey', {}, told)).toEqual({ 3902: at('2027-01-04T22:30'), 3903: at('2027-01-05T06:45') })
  const questions = questionsOf({ quiz_data: { 1: question('time') } })
  expect(bodyOf({ quiz_data: {} }, questions, { 1: '22:30:00', [TIMED_AT]: '2027-01-05T23:59' })).toEqual({ 1: at('2027-01-05T22:30') })
})

test('a question without anything to choose from needs no answer', () => {
  const quiz_data = { 1: question('choice', { required: true }), 2: question('drop-down'), 3: question('text', { required: true }) }
  expect(questionsOf({ quiz_data }).map((asked) => isMissing(asked, {}))).toEqual([false, false, true])
})

test('nobody is taller than 8 feet 4 inches, and medicines have to be there before they can be ticked', () => {
  const [tall] = questionsOf({ quiz_data: { 1: question('drop-down', { is_height_dropdown: true, answer: parts('feet', 'inches') }) } })
  const problem = (feet: number, inches: number) => problemsOf('prediabetes-survey', [tall!], { 1: { feet, inches } })[1]
  expect([problem(5, 0), problem(8, 5)]).toEqual([undefined, expect.stringContaining('8 feet 4')])
  expect(problemsOf('dyslipidemia-four-survey', questionsOf({ quiz_data: { 2: question('multi-choice') } }), {})[2]).toBe('Add a medication')
})

test.each<[QuizKind, unknown, string]>([
  ['boolean', 'false', 'NO'], ['boolean', '0', 'NO'], ['boolean', 'true', 'YES'], ['text', 'sugar <b 70', 'sugar <b 70'],
  ['date', '2026-03-05', '03/05/2026'],
])('a %s that came as "%s" reads %s', (type, current_value, shown) => {
  const [asked] = questionsOf({ quiz_data: { 1: question(type, { answer: { current_value } }) } })
  expect(shownAnswer(asked!)).toBe(shown)
})

test.each<[string, unknown, string | undefined]>([
  ['none', [], 'You have no allergies'], ['names', ['Penicillin', 'Nuts'], 'Penicillin, Nuts'],
  ['records of another form', [{ substance: 'Penicillin' }], undefined],
])('nobody reads that they have no allergies while some are on record: %s', (_, current_value, shown) => {
  const [allergies] = questionsOf({ quiz_data: { 900: question('data', { text: 'allergies', editable: false, answer: { current_value } }) } })
  expect(shownAnswer(allergies!) ?? noneOf(allergies!)).toBe(shown)
})
