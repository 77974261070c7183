import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/shared/filters/dates'
import '@/shared/filters/toTitleCase'
import type { LabDetailCtrl } from './LabDetailCtrl'
import LabResultRow from './lab_result_row.vue'

test.each([
  ['a result of 0 is a result', { value: 0 }, '0 mmol/L', false],
  ['a result that is still to come has no unit', { value: null }, /-$/, false],
  ['what nobody has judged isn\'t abnormal', { value: 7, is_normal: null }, '7 mmol/L', false],
  ['what is abnormal is marked', { value: 9, is_normal: false }, '9 mmol/L', true],
  ['a critical number is marked where words aren\'t judged', { value: '6.8 critical', is_normal: false }, '6.8 Critical', true],
])('%s', (_, result, text, isBad) => {
  Orvia.rootScope.CLIENT_CONFIG = { feature_config: { labs: { abnormal_indicator_non_numberic: 'neutral' } } } as never
  const vm = { item: { isNonNumeric: false }, report: { unit: 'mmol/L' }, hidesPhysicians: true } as LabDetailCtrl
  const row = mount(LabResultRow, { props: { vm, result: { result_date: '2026-02-01', ...result } }, global: { mocks: { $t: String }, directives: { noStickyHover: {} } } })
  expect(row.text()).toMatch(text)
  expect(row.find('.value--bad').exists()).toBe(isBad)
})
