import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import MultiSelectWithSearch from './multi_select_with_search.vue'
import type { MultiSelectItem } from './multi_select_with_search.vue'

const data = [{ id: 1, name: 'Asthma' }, { id: 2, name: 'Diabetes' }, { id: 3, name: 'Diabetes type 2' }, { id: 4, name: null! }]

test('what was cleared stays cleared while searching, and "Apply" answers with a list', async () => {
  const control = mount(MultiSelectWithSearch, {
    props: { data, modelValue: [data[1]!], placeholder: 'Conditions', isModal: true },
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  const boxes = () => control.findAll<HTMLInputElement>('[type=checkbox]')
  const ticked = () => boxes().filter(({ element }) => element.checked).length
  const [apply, clear] = control.findAll('.orvia-btns button')
  expect(ticked()).toBe(1)
  await clear!.trigger('click')
  await control.get('[type=search]').setValue('DIAB ')
  expect(ticked()).toBe(0)

  await boxes()[1]!.setValue(true)
  await apply!.trigger('click')
  expect(control.emitted('update:modelValue')).toEqual([[[{ ...data[2], checked: true }]]])

  await control.get('[type=search]').setValue('asthma')
  await boxes()[0]!.setValue(true)
  await apply!.trigger('click')
  const [listed, all] = control.emitted<MultiSelectItem[][]>('applyAction')![1]!
  expect([listed, all].map((entries) => entries!.map(({ id }) => id))).toEqual([[1], [1, 3]])
})
