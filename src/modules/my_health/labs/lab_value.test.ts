import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/shared/filters/toTitleCase'
import LabValue from './lab_value.vue'
import { labItem } from './labList'

test.each([['128L', '128L'], ['DARK YELLOW', 'Dark Yellow']])('in the list, a value of %s reads %s', (value, text) => {
  Orvia.rootScope.CLIENT_CONFIG = { feature_config: { labs: {} } } as never
  const item = labItem({ id: 1, name: 'Sodium', most_recent_value: value, test_results: [] })
  expect(mount(LabValue, { props: { item }, global: { mocks: { $t: String } } }).text()).toBe(text)
})
