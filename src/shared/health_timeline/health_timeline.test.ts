import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import { datesAreReady } from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import type { MedicalHistoryItem } from '../records/medicalHistory'
import '@/modules/health_journey/quizService'
import '@/shared/filters/numbers'
import HealthTimeline from './health_timeline.vue'

await datesAreReady
Orvia.service('dynamicSettingsService', () => ({ memberDynamicSettings: async () => ({}) }) as never)
const show = (entry: Partial<MedicalHistoryItem>) => mount(HealthTimeline, {
  props: { medicalHistories: [{ id: 1, category: 'Medical', description: 'Visit', date: '2027-01-04T23:30:00', ...entry }] },
  global: {
    plugins: [behaviours],
    mocks: { $t: translate, $filters: Orvia.filters, $rootScope: { kinfoldSectionPermissions: { claims: { read: true } } } },
  },
})

test.each<[string, Partial<MedicalHistoryItem>, opens: boolean, text: RegExp]>([
  ['a visit with its amounts, nothing to pay included', { claim_id: 7, billed_amount: 40, you_pay: 0 }, true, /Billed:\$40\.00You Pay:\$0\.00View Financials/],
  ['amounts without a claim', { we_pay: 12.5 }, true, /Ins Pay:\$12\.50$/],
  ['notes alone', { notes: ['Rest'] }, true, /Notes:Rest$/],
  ['one note that is no list', { notes: 'Rest' as never }, true, /Notes:Rest$/],
  ['an empty note', { notes: '' as never }, false, /Visit$/],
  ['medications alone', { medications: ['Aspirin'] }, true, /Medications:Aspirin$/],
  ['a category in Spanish', { category: 'Dental', claim_id: 7 }, true, /Visit/],
  ['a category that is new', { category: 'Hospital', notes: ['Rest'] }, true, /Notes:Rest$/],
  ['received records, whatever they hold', { category: 'Otro', notes: ['Rest'] }, false, /Visit$/],
  ['an assessment', { category: 'Evaluación', assessment: 'Nutrition' }, false, /Completed Nutrition$/],
])('%s', (_, entry, opens, text) => {
  const shown = show(entry)
  expect(shown.find('[aria-expanded="false"]').exists()).toBe(opens)
  expect(shown.text()).toMatch(text)
  // The provider's date, whatever the member's time zone.
  expect(shown.get('time').text()).toBe('Monday, January\u00a004, 2027')
})

test.each([[0, true], [1, true], [16, true], [19, false], [undefined, false]])('assessment %s leads to its answers: %s', (assessment_id, leads) => {
  expect(show({ category: 'Assessment', assessment: 'Sleep', assessment_id }).find('button').exists()).toBe(leads)
})
