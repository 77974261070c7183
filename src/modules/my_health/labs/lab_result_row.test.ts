import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/shared/filters/dates'
import type { LabDetailCtrl } from './LabDetailCtrl'
import LabResultRow from './lab_result_row.vue'

test('a result of 0 is a result', () => {
  Orvia.rootScope.CLIENT_CONFIG = { feature_config: { labs: {} } } as never
  const vm = { item: { isNonNumeric: false }, report: { unit: 'mmol/L' }, hidesPhysicians: true } as LabDetailCtrl
  const row = mount(LabResultRow, { props: { vm, result: { result_date: '2026-02-01', value: 0 } }, global: { mocks: { $t: String }, directives: { noStickyHover: {} } } })
  expect(row.text()).toMatch('0 mmol/L')
})
