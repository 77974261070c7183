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

test.each([['6.8 critical', false, ['chip', 'chip--bad']], ['12.3H(4-11)', null, ['chip', 'chip--bad']], ['<20 DETECTED', true, ['chip']], ['POSITIVE', false, ['chip']]])(
  'where words aren’t judged, "%s" with is_normal=%s shows as %o', (value, is_normal, classes) => {
    Orvia.rootScope.CLIENT_CONFIG = { feature_config: { labs: { abnormal_indicator_non_numberic: 'neutral' } } } as never
    const item = labItem({ id: 1, name: 'Lab', most_recent_value: value, test_results: [{ result_date: '2027-01-02', value, is_normal }] } as never)
    expect(mount(LabValue, { props: { item }, global: { mocks: { $t: String } } }).get('.chip').classes()).toEqual(classes)
  })
