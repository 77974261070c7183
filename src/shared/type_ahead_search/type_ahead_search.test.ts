import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import TypeAheadSearch from './type_ahead_search.vue'

test('two presses of Enter search once, and whoever clears the box right after it searches for nothing', async () => {
  vi.useFakeTimers()
  const onSearchAction = vi.fn()
  const box = mount(TypeAheadSearch, {
    props: { modelValue: 'sleep', placeholder: 'Search', label: 'name', getData: () => [], onSearchAction },
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  await box.get('form').trigger('submit')
  await box.get('form').trigger('submit')
  vi.runAllTimers()
  expect(onSearchAction.mock.calls).toEqual([['sleep']])

  await box.get('form').trigger('submit')
  await box.get('button').trigger('click')
  vi.runAllTimers()
  expect(onSearchAction).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
