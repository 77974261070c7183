import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { translate } from '@/core/texts/texts'
import Scale from './scale.vue'

test.each([
  ['the first end by keyboard', 'keydown', { key: 'Home' }, '0', [0]],
  ['the first end by a tap', 'click', {}, '0', [0]],
  ['any other place', 'input', {}, '7', [7]],
  ['nothing by passing through', 'keydown', { key: 'Tab' }, '0', undefined],
])('members answer %s', async (_, event, options, at, answer) => {
  const shown = mount(Scale, { props: { label: 'Pain' }, global: { mocks: { $t: translate } } })
  const input = shown.get('input')
  input.element.value = at
  await input.trigger(event, options)
  expect(shown.emitted('update:modelValue')?.[0]).toEqual(answer)
})
