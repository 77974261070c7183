/*
 * Checks how the search fields treat typing, Enter, clearing and moving focus. The first test
 * covers the plain search box as well, since both must pass on text in the same way.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import SearchBox from '../search_box/search_box.vue'
import TypeAheadSearch from './type_ahead_search.vue'

test.each([['search box', SearchBox], ['suggestions', TypeAheadSearch]])('what was typed on a phone is looked for as it stands in the field: %s', async (_, Field) => {
  // The update handler writes the value back to the prop, as `v-model` would, so the test sees
  // whether that round trip changes the field.
  const box = mount(Field as typeof SearchBox, {
    props: { 'modelValue': '', 'placeholder': 'Search', 'label': 'name', 'getData': () => [], 'onUpdate:modelValue': (modelValue: string) => box.setProps({ modelValue }) },
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  // The trailing space is trimmed from the value but stays in the field; otherwise a space between
  // two words would vanish while typing. The curly apostrophe is kept in both.
  await box.get('input').setValue('Luke’s ')
  expect([box.props('modelValue'), box.get('input').element.value]).toEqual(['Luke’s', 'Luke’s '])
})

test('two presses of Enter search once, and whoever clears the box right after it searches for nothing', async () => {
  vi.useFakeTimers()
  const onSearchAction = vi.fn()
  const box = mount(TypeAheadSearch, {
    props: { modelValue: 'sleep', placeholder: 'Search', label: 'name', getData: () => [], onSearchAction },
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  await box.get('form').trigger('submit')
  // The second press comes before any timer has run, so both end in a single search.
  await box.get('form').trigger('submit')
  vi.runAllTimers()
  expect(onSearchAction.mock.calls).toEqual([['sleep']])

  await box.get('form').trigger('submit')
  // Clearing drops the search that is still pending, so the count stays at one.
  await box.get('button').trigger('click')
  vi.runAllTimers()
  expect(onSearchAction).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('suggestions stay for whoever passes "Clear" on the way to them, and close behind whoever leaves', async () => {
  const box = mount(TypeAheadSearch, {
    props: { modelValue: 'sleep', placeholder: 'Search', label: 'name', pause: 0, getData: () => [{ name: 'Sleep Clinic' }] },
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  await box.get('input').trigger('input')
  await vi.waitFor(() => box.get('[role=option]'))
  // Focus moves to a button within the component, which keeps the list open. Focus that goes to
  // the page body closes it.
  await box.get('input').trigger('focusout', { relatedTarget: box.get('button').element })
  expect(box.findAll('[role=option]')).toHaveLength(1)
  await box.get('button').trigger('focusout', { relatedTarget: document.body })
  expect(box.findAll('[role=option]')).toHaveLength(0)
})
