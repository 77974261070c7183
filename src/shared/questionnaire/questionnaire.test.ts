import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, reactive } from 'vue'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { translate } from '@/core/texts/texts'
import type { QuestionnaireDetail, QuestionnaireQuestion } from './records'
import '@/services'
import { isTypedAtStake } from '@/core/askToLeave'
import type { ModalInstance } from '@/core/modal/modalService'
import { behaviours } from '../behaviours'
import { formKey, useForm } from '../forms/useForm'
import { goToNextField } from './goToNextField'
import QuestionField from './question_field.vue'
import { bodyOf, earlierAnswers, isAsked, pagesOf, toggled } from './questions'
import type { QuestionKind } from './questions'
import { useQuestionnaire } from './useQuestionnaire'
import type { Questionnaire } from './useQuestionnaire'

const KINDS: QuestionKind[] = [
  'multi_select', 'multi_choice', 'numeric', 'date', 'datetime', 'time', 'single_line_text', 'ref_multi_select', 'ref_multi_choice',
]
const constants = {
  member_question_types: Object.fromEntries(KINDS.map((kind, code) => [kind, code])), dependency_operators: { AND: 1, OR: 2 },
}
Orvia.rootScope.QUESTIONNAIRE_CONSTANTS = constants

const question = (id: number, kind: QuestionKind = 'single_line_text', more: Partial<QuestionnaireQuestion> = {}): QuestionnaireQuestion =>
  ({ id, question_type: KINDS.indexOf(kind), question_text: '', ...more })
const after = (...pairs: [question: number, answer: number][]) => ({
  questions_dependent_on: pairs.map(([asked, answer]) => ({ subsisting_question: { id: asked }, dependent_answer: { id: answer } })),
})
const options = (...ids: number[]) => ({ answers: ids.map((id) => ({ id, answer: `${id}`, is_exclusive: id === 9 })) })
const detail = (questions: QuestionnaireQuestion[], more: Partial<QuestionnaireDetail> = {}): QuestionnaireDetail => ({ id: 1, questions, ...more })
const idsOf = (...[shown, answers = {}]: [QuestionnaireDetail, Parameters<typeof pagesOf>[1]?]) =>
  pagesOf(shown, answers).map(({ questions }) => questions.map(({ id }) => id))

test.each([
  ['every one of its conditions', '1', [12], false], ['every one of its conditions', 1, [12, 13], true],
  ['one of its conditions', 2, [13], true], ['one of its conditions', 2, [14], false],
])('a question comes up with %s (%i): %j', (_, dependent_operator, chosen, shown) => {
  expect(isAsked({ ...question(2), ...after([1, 12], [1, 13]), dependent_operator }, { 1: chosen })).toBe(shown)
})

test('pages hold so many questions, or one section each', () => {
  const seven = Array.from({ length: 7 }, (_, id) => question(id + 1, 'single_line_text', id === 6 ? after([1, 12]) : {}))
  expect(idsOf(detail(seven, { max_questions_per_page: 3 }), { 1: ['12'] })).toEqual([[1, 2, 3], [4, 5, 6], [7]])
  expect(idsOf(detail(seven, { max_questions_per_page: 3 }))).toEqual([[1, 2, 3], [4, 5, 6]])
  expect(idsOf(detail(seven.slice(0, 2)))).toEqual([[1, 2]])
  expect(idsOf(detail(seven.slice(0, 2), { sections_applied: true }))).toEqual([[1, 2]])

  const [first, second] = [1, 2].map((priority) => ({ section: { id: 5 }, priority }))
  const sections = [question(1, 'date', { section: second }), question(2, 'date', { section: { section: { id: '5' }, priority: 1 } })]
  expect(idsOf(detail(sections, { sections_applied: true, linked_sections: [first!, second!] }))).toEqual([[2], [1]])
})

test('an answer that excludes the others stands alone', () => {
  const asked = question(1, 'multi_select', options(1, 2, 9))
  expect([toggled(asked, [1, 2], 9), toggled(asked, [9], 2), toggled(asked, [1, 2], 1)]).toEqual([[9], [2], [2]])
})

test('earlier answers come as texts and go back as the platform wants them', () => {
  const given: [QuestionKind, string[], unknown[], Partial<QuestionnaireQuestion>?][] = [
    ['multi_select', ['1', '2'], ['1', '2'], options(1, 2, 3)], ['multi_choice', ['2', '1'], [2], options(1, 2)],
    ['ref_multi_select', ['3'], ['3'], options(3)], ['numeric', ['128'], [128]], ['date', ['2026-12-01'], ['2026-12-01']],
    ['datetime', ['2026-12-01T14:05:00Z'], ['2026-12-01T14:05:00']], ['time', ['14:05'], ['14:05:00']],
    ['single_line_text', ['Fine'], ['Fine']],
  ]
  const filled = detail(given.map(([kind, current_value, , more], id) => question(id, kind, { current_value, ...more })), { is_pre_filled: true })
  expect(bodyOf(filled, earlierAnswers(filled)).quiz_data).toEqual(given.map(([, , answers], id) => ({ question: id, answers })))
  expect(earlierAnswers({ ...filled, is_pre_filled: false })).toEqual({})
  const unreadable = [question(1, 'date', { current_value: ['soon'] }), question(2, 'numeric', { current_value: [''] })]
  expect(earlierAnswers(detail(unreadable, { is_pre_filled: true }))).toEqual({})
})

test('a time of the day stays as it was answered, also on the day whose clocks leave it out', () => {
  vi.stubEnv('TZ', 'America/New_York')
  vi.useFakeTimers({ now: new Date('2027-03-14T12:00:00Z'), toFake: ['Date'] })
  expect(earlierAnswers(detail([question(1, 'time', { current_value: ['02:30'] })], { is_pre_filled: true }))).toEqual({ 1: ['02:30:00'] })
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test.each<[QuestionKind, QuestionnaireQuestion['answers'], boolean]>([
  ['ref_multi_select', [], true], ['ref_multi_choice', null!, true], ['ref_multi_select', options(1).answers, false], ['ref_multi_choice', options(1).answers, false],
])('who takes no medicine may pass a question about medicines: %s of %j', (kind, answers, mayPass) => {
  const form = useForm()
  mount(QuestionField, {
    props: { question: question(1, kind, { answers }), of: { answers: {} } as Questionnaire },
    global: { mocks: { $t: translate }, plugins: [behaviours], provide: { [formKey as symbol]: form } },
  })
  expect(form.valid).toBe(mayPass)
})

test.each<[QuestionKind, number[], string[]]>([
  ['multi_choice', [2], ['More about 2']], ['multi_select', [1, 2, 3], ['More about 1', 'More about 2']],
])('what an answer brings up is told once it is chosen, not as the page opens: %s', async (kind, chosen, messages) => {
  const of = reactive({ answers: { 1: [1] } })
  const answers = [1, 2, 3].map((id) => ({ id, answer: `${id}`, message: id === 3 ? null : `More about ${id}` }))
  const field = mount(QuestionField, {
    props: { question: question(1, kind, { answers }), of: of as unknown as Questionnaire },
    global: { mocks: { $t: translate }, plugins: [behaviours], provide: { [formKey as symbol]: useForm() } },
  })
  const told = () => field.findAll('[role="status"]').map((part) => part.text())
  expect(told()).toEqual([])
  of.answers[1] = chosen
  await nextTick()
  expect(told()).toEqual([expect.stringContaining('More about 2')])
  expect(field.findAll('.alert').map((part) => part.text().replace(/^.*: /, ''))).toEqual(messages)
})

test.each([
  ['a number', 'age', 'job'], ['a choice that isn’t made', 'yes', 'last'], ['a choice', 'no', 'last'], ['the field before a choice', 'job', 'no'], ['the last field', 'last', undefined],
])('the return key leads on to the next question, and only sends from the last one: %s', (_, from, to) => {
  document.body.innerHTML = `<form><input id="age"><input id="job"><input type="radio" name="pain" id="yes"><input type="radio" name="pain" id="no" checked>
    <input id="last"><button>Submit</button></form>`
  document.querySelector('form')!.addEventListener('keydown', goToNextField, true)
  document.getElementById(from)!.focus()
  const key = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  document.getElementById(from)!.dispatchEvent(key)
  expect([key.defaultPrevented, document.activeElement!.id]).toEqual([!!to, to ?? from])
  expect(document.querySelector(':checked')!.id).toBe('no')
})

test('the return key answers nothing, however often it is pressed', () => {
  document.body.innerHTML = '<form><input id="age"><input type="radio" id="pain"><input type="checkbox" id="pacemaker"><input type="range" id="mood"><button type="button" role="combobox" id="hours"></button><button type="submit" id="send"></button></form>'
  document.querySelector('form')!.addEventListener('keydown', goToNextField, true)
  const box = document.getElementById('pacemaker') as HTMLInputElement
  // Like the app's check boxes, which the return key ticks elsewhere.
  box.addEventListener('keydown', () => box.click())
  const pressAt = (timeStamp: number) => {
    const key = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
    document.activeElement!.dispatchEvent(Object.defineProperty(key, 'timeStamp', { value: timeStamp }))
    return document.activeElement!.id
  }
  document.getElementById('age')!.focus()
  // The second press is that of a shaky hand.
  expect([0, 200, 1_000, 2_000, 3_000, 4_000].map(pressAt)).toEqual(['pain', 'pain', 'pacemaker', 'mood', 'hours', 'send'])
  expect(document.querySelector(':checked')).toBe(null)
})

test('whoever types quickly gets on with the return key, but not by holding it down', () => {
  document.body.innerHTML = '<form><input id="age"><input id="falls"><input id="pain"></form>'
  document.querySelector('form')!.addEventListener('keydown', (event) => { if (event.key === 'Enter') goToNextField(event) }, true)
  document.getElementById('age')!.focus()
  const press = (repeat = false) => document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true }))
  press()
  press()
  expect(document.activeElement!.id).toBe('falls')
  document.activeElement!.dispatchEvent(new InputEvent('input', { bubbles: true }))
  press(true)
  expect(document.activeElement!.id).toBe('falls')
  press()
  expect(document.activeElement!.id).toBe('pain')
})

const { commonUtils, dynamicSettingsService } = Orvia.services
const submit = vi.fn()
const questions = [question(1, 'multi_choice', options(1, 2)), question(2, 'single_line_text', after([1, 1])), question(3, 'date', after([2, 5]))]

async function open(more: Partial<QuestionnaireDetail> = {}, isBack = false) {
  const data = detail(questions, more)
  const questionnaire = effectScope().run(() => useQuestionnaire({
    identity: 'ab', isBack, detail: () => Promise.resolve({ data, headers: new Headers({ RESPONSE_TOKEN: 't' }) }), submit, sent: () => {},
  }))!
  await flushPromises()
  return questionnaire
}

beforeEach(() => {
  submit.mockReset().mockResolvedValue({})
  sessionStorage.clear()
  vi.spyOn(dynamicSettingsService, 'anonymousDynamicSettings').mockResolvedValue({})
  vi.spyOn(router.globals, 'current', 'get').mockReturnValue({ name: 'here' })
})

test.each([['is led away', false, 1], ['who has left stays where they are', true, 0]])('a member who may not answer %s', async (_, hasLeft, times) => {
  const dismiss = vi.fn()
  const scope = effectScope()
  scope.run(() => useQuestionnaire({
    identity: 'ab', submit, sent: () => {}, dialog: { dismiss } as unknown as ModalInstance,
    detail: () => Promise.reject(new ApiError(403, { status: 403, data: {}, config: { url: '', method: 'GET', params: {} } })),
  }))
  if (hasLeft) scope.stop()
  await flushPromises()
  expect(dismiss).toHaveBeenCalledTimes(times)
})

test('a question that goes takes its answer along, and what hangs on it', async () => {
  const questionnaire = await open()
  questionnaire.answers = { 1: [1], 2: [5], 3: ['2026-12-01'] }
  await flushPromises()
  expect(questionnaire.pages[0]!.questions).toHaveLength(3)
  questionnaire.answers[1] = [2]
  await flushPromises()
  expect(questionnaire.answers).toEqual({ 1: [2] })
})

test('what is answered here stays kept when the platform has learnt something else meanwhile', async () => {
  const asked = [question(1), question(2)]
  const questionnaire = await open({ questions: asked })
  questionnaire.answers = { 1: ['Ada'] }
  await flushPromises()
  asked[1]!.current_value = ['120']
  await questionnaire.received.load()
  await flushPromises()
  expect((await open({ questions: asked })).answers).toMatchObject({ 1: ['Ada'] })
})

test('lists that the platform leaves empty are no obstacle', async () => {
  const empty = { answers: null, current_value: null, questions_dependent_on: null, section: null }
  const questionnaire = await open({ linked_sections: null, questions: [question(1, 'multi_select', empty as never)] } as never)
  expect(questionnaire.pages).toMatchObject([{ questions: [{ id: 1 }] }])
  expect((await open({ questions: null } as never)).pages).toMatchObject([{ questions: [] }])
})

test('what is begun waits, with its page, until it is sent', async () => {
  const left = await open({ max_questions_per_page: 1 })
  left.answers[1] = [1]
  await left.next()
  await flushPromises()
  const found = await open({ max_questions_per_page: 1 })
  expect(found).toMatchObject({ answers: { 1: [1] }, step: 2 })
  found.answers[1] = [2]
  await flushPromises()
  await found.next()
  expect(submit).toHaveBeenCalledWith(1, { quiz_data: [{ question: 1, answers: [2] }] }, 't')
  expect((await open()).answers).toEqual({})
})

test('a dialog keeps its answers for one look elsewhere', async () => {
  const dialog = { close() {}, dismiss() {} } as unknown as ModalInstance
  async function show() {
    const questionnaire = effectScope().run(() => useQuestionnaire({
      identity: 'dose', submit, sent: () => {}, dialog, detail: () => Promise.resolve({ data: detail(questions), headers: new Headers() }),
    }))!
    await flushPromises()
    return questionnaire
  }
  const left = await show()
  left.answers[1] = [2]
  left.follow('/support/')
  expect([(await show()).answers, isTypedAtStake(dialog), (await show()).answers]).toEqual([{ 1: [2] }, true, {}])
})

test('what has been sent shows to who comes back to it, and not to who opens it anew', async () => {
  const left = await open()
  left.answers[1] = [2]
  await left.next()
  left.keep()
  expect(await open({}, true)).toMatchObject({ screen: 'answers', answers: { 1: [2] } })
  expect(await open()).toMatchObject({ screen: 'questions', answers: {} })
})

test('what is begun stays, but for an answer that has changed on another device', async () => {
  const onRecord = (id: number) => ({
    is_pre_filled: true, questions: [question(1, 'multi_choice', { ...options(1, 2, 3), current_value: [`${id}`] }), question(2)],
  })
  const left = await open(onRecord(1))
  Object.assign(left.answers, { 1: [2], 2: ['Nurse'] })
  await flushPromises()
  expect((await open(onRecord(1))).answers).toEqual({ 1: [2], 2: ['Nurse'] })
  expect((await open(onRecord(3))).answers).toEqual({ 1: [3], 2: ['Nurse'] })
})

test('what can’t be chosen any more is gone from what was begun: records that the member has removed, and answers that were taken out', async () => {
  const asked = (...ids: number[]) => ({
    questions: [question(1, 'ref_multi_select', { ...options(...ids), resource: { name: 'Medicine' } }), question(2, 'multi_choice', options(...ids)), question(3)],
  })
  const left = await open(asked(1, 2))
  Object.assign(left.answers, { 1: [1, 2], 2: [1], 3: ['Nurse'] })
  await flushPromises()
  expect((await open(asked(2))).answers).toEqual({ 1: [2], 2: [], 3: ['Nurse'] })
})

test.each([false, true])('a question that a later answer brings up on an earlier page is asked before anything is sent (optional: %s)', async (is_optional) => {
  const asked = [question(1, 'date', { ...after([2, 1]), is_optional }), question(3, 'date', { is_optional: true }), question(2, 'multi_choice', options(1, 2))]
  const questionnaire = await open({ questions: asked, max_questions_per_page: 1 })
  await questionnaire.next()
  questionnaire.answers[2] = [1]
  await flushPromises()
  await questionnaire.next()
  await questionnaire.next()
  expect([questionnaire.step, submit.mock.calls]).toEqual([1, []])
  if (!is_optional) questionnaire.answers[1] = ['2026-12-01']
  for (let page = 0; page < 3; page++) await questionnaire.next()
  expect(submit).toHaveBeenCalledOnce()
})

test.each([
  [500, 'Oops. Something went wrong.', 0], [503, undefined, 0], [410, undefined, 1],
])('answers that could not be sent (%i) are kept', async (status, failure, dialogs) => {
  const openErrorModal = vi.spyOn(commonUtils, 'openErrorModal').mockClear().mockImplementation(() => {})
  vi.spyOn(commonUtils, 'getExpectedExceptionStatusCodes').mockReturnValue([503])
  const config = { url: '', method: 'POST', params: {} }
  submit.mockRejectedValueOnce(new ApiError(status, { status, data: { data: { detail: 'It has ended.' } }, config }))
  const questionnaire = await open()
  questionnaire.answers[1] = [2]
  await questionnaire.next()
  expect(questionnaire).toMatchObject({ answering: { failure }, answers: { 1: [2] } })
  expect(openErrorModal).toHaveBeenCalledTimes(dialogs)
  if (dialogs) expect(openErrorModal).toHaveBeenCalledWith(false, false, false, 'It has ended.', true)
  await questionnaire.next()
  expect(questionnaire.answering.failure).toBeUndefined()
})
