/*
 * Checks the way of saved diagnoses into the form and back, first through `categoriesOf` and
 * `answersOf` alone, then through the whole survey with invented `load` and `submit` calls. The
 * later tests cover what happens over time: refused ages, changes made while newer answers are
 * loading, and the merge with answers saved elsewhere. They share one questionnaire, so tests that
 * need other data copy it instead of changing it.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import type { FormField } from '@/shared/forms/useForm'
import type { FamilyQuestionnaire } from '../family_history/familyMembers'
import { answersOf, categoriesOf } from './familyDiagnoses'
import './familyMemberSurveyFactory'
import { ageField, familySurvey } from './familySurvey'

const option = (display_name: string, id: string | number) => ({ display_name, options: [{ id, display_text: `${display_name} trouble` }] })
/**
 * Heart has one listed and one typed diagnosis, Brain has none, and Gout belongs to no listed
 * category. After sorting, the categories are Brain at 0, Heart at 1 and Other at 2, which the
 * indexes below rely on.
 */
const questionnaire: FamilyQuestionnaire['questionnaire'] = {
  diseases: { answer: { options: { heart: option('Heart', 7), brain: option('Brain', 'b9') }, dependent_field_options: [], current_value: [{ id: 7, value: 2 }] } },
  other_diseases: { answer: { current_value: [{ category: 'heart', id: 'Murmur', value: 3 }, { category: 'other', id: 'Gout', value: 4 }] } },
  none_option: { answer: { current_value: false } },
}

test('a category without its name takes no other along', () => {
  // Without a display name the key "brain" serves as the name. Sorting would fail on null and take
  // the whole form with it.
  const diseases = { answer: { options: { heart: option('Heart', 7), brain: { ...option('', 9), display_name: null as never } }, dependent_field_options: [] } }
  expect(categoriesOf({ ...questionnaire, diseases }).map(({ name }) => name)).toEqual(['brain', 'Heart', 'Other'])
})

test('what was told before comes back as it was; unticked categories keep their rows and send none', () => {
  const categories = categoriesOf(questionnaire)
  // Brain has no diagnosis but still one row, because an unticked category is given an empty one
  // to fill in.
  expect(categories.map(({ name, rows, selected }) => [name, selected, rows.length])).toEqual([['Brain', false, 1], ['Heart', true, 2], ['Other', true, 1]])
  expect(answersOf(categories, false)).toMatchObject({
    diseases: [{ id: 7, value: 2 }], other_diseases: [{ category: 'heart', id: 'Murmur', value: 3 }, { category: 'other', id: 'Gout', value: 4 }],
  })
  for (const category of categories) category.selected = false
  // `toEqual` rather than `toMatchObject`: nothing besides the empty lists and the tick for none
  // may be sent.
  expect(answersOf(categories, true)).toEqual({ diseases: [], other_diseases: [], detailed_diseases_category: [], none_option: [{ value: true }] })
  expect(categories[1]!.rows).toHaveLength(2)
})

test('whoever answers for the first time finds nothing ticked', () => {
  const { diseases: { answer: { options } } } = questionnaire
  // Null and missing saved answers are both tried here, and both have to count as no answer.
  const [brain, ...others] = categoriesOf({
    diseases: { answer: { options, dependent_field_options: [], current_value: null } }, other_diseases: { answer: {} }, none_option: { answer: {} },
  })
  expect([brain, ...others].map((category) => category!.selected)).toEqual([false, false, false])
  // Does what ticking Brain and choosing its diagnosis and age would do.
  Object.assign(brain!, { selected: true, rows: [{ id: 1, disease: 'b9', name: '', age: 2 }] })
  expect(answersOf([brain!, ...others], false)).toMatchObject({ diseases: [{ id: 'b9', value: 2 }], other_diseases: [] })
})

test('what was told before is found again, though its ids come as texts and those of the lists as numbers', () => {
  // The saved '7' and '2' are matched to the 7 and 2 of the lists, and the lists' numbers are
  // sent. Brain's missing list mustn't break the search.
  const diseases = {
    answer: {
      options: { heart: option('Heart', 7), brain: { display_name: 'Brain', options: null as never } },
      dependent_field_options: [{ id: 2, display_text: '10 to 19' }], current_value: [{ id: '7', value: '2' as never }],
    },
  }
  expect(answersOf(categoriesOf({ ...questionnaire, diseases }), false).diseases).toEqual([{ id: 7, value: 2 }])
})

test('a diagnosis that no list offers any more is sent as it came', () => {
  const gone = { diseases: [{ id: 99, value: 2 }], other_diseases: [{ category: 'gone', id: 'Ague', value: 3 }] }
  const onRecord = {
    ...questionnaire, diseases: { answer: { ...questionnaire.diseases.answer, current_value: gone.diseases } }, other_diseases: { answer: { current_value: gone.other_diseases } },
  }
  // 99 is in no list and "gone" is no category, so neither gets a row. They reach the result only
  // through `onRecord`.
  expect(answersOf(categoriesOf(onRecord), false, onRecord)).toMatchObject(gone)
  // With "None of the above", the record isn't consulted, so even these are dropped.
  expect(answersOf(categoriesOf(onRecord), true, onRecord)).toMatchObject({ diseases: [], other_diseases: [] })
})

async function open(submit = vi.fn(), newest = questionnaire) {
  const person = { first_name: '', last_name: '', date_of_birth: '2000-01-01' }
  const answer = (asked: typeof questionnaire) => ({ questionnaire: asked, family_member: person, member: person })
  // The first call gets the shared questionnaire and later ones get `newest`, as if another tab
  // had saved in between.
  const load = vi.fn().mockResolvedValue(answer(newest)).mockResolvedValueOnce(answer(questionnaire))
  // The scope gives the survey's watchers an owner, as a component would.
  const vm = effectScope().run(() => familySurvey({ load, submit }))!
  await flushPromises()
  return vm
}

test('an age that the relative hasn\'t reached isn\'t sent, and gets the focus', async () => {
  const submit = vi.fn().mockResolvedValue(undefined)
  const vm = await open(submit)
  const heart = vm.categories[1]!
  const control = document.body.appendChild(document.createElement('button'))
  const field: FormField = {
    name: ageField(heart, heart.rows[1]!), errors: [], touched: false, dirty: false, refusal: '', element: () => control,
    // A getter, so that a refusal set later makes the field invalid at once.
    get valid() { return !field.refusal },
  }
  vm.form.join(field)

  // Row 1 is the typed Murmur. Its age group lies beyond the age of somebody born in 2000.
  heart.rows[1]!.age = 9
  await vm.form.submit(vm.send)
  expect(submit).not.toHaveBeenCalled()
  expect(document.activeElement).toBe(control)
  // Sets the unticked categories as well, which does no harm because only ticked ones are checked.
  for (const { rows } of vm.categories) for (const row of rows) row.age = 1
  await vm.form.submit(vm.send)
  expect(submit).toHaveBeenCalledTimes(1)
})

test('a diagnosis that was taken away doesn\'t come back with what other tabs have told', async () => {
  const vm = await open()
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  // Starts loading while nothing has changed yet. The row is removed before the answer arrives, so
  // the check has to happen on arrival.
  comeBack()
  vm.removeRow(vm.categories[1]!, 2)
  await flushPromises()
  // This time the change is there from the start, and a removal has to count as one.
  comeBack()
  await flushPromises()
  expect(vm.categories[1]!.rows).toHaveLength(1)
})

test('a diagnosis that was told elsewhere meanwhile stays, even after "None of the above"', async () => {
  const submit = vi.fn()
  // 7 was there when the form was loaded; 'b9' is new.
  const current_value = [{ id: 7, value: 2 }, { id: 'b9', value: 3 }]
  const vm = await open(submit, { ...questionnaire, diseases: { answer: { ...questionnaire.diseases.answer, current_value } } })
  vm.tickNone(true)
  await vm.send()
  // Ticking none removes what the form knew: 7, Murmur and Gout. 'b9' was never in the form, so it
  // stays, and `none_option` turns false because a diagnosis is left.
  expect(submit).toHaveBeenCalledWith(expect.objectContaining({ diseases: [{ id: 'b9', value: 3 }], other_diseases: [], none_option: [{ value: false }] }))
})
