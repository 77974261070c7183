import { expect, test } from 'vitest'
import '@/shared/filters/dates'
import type { LabTest } from './lab'
import { filterCount, filteredLabs, filteredPanels, labItem, labTrend, panelItem, unfiltered } from './labList'

const lab = (id: number, name: string, more: Partial<LabTest> = {}): LabTest => ({
  id, name, most_recent_value: 5, reference_low: 0, reference_high: 10, graph_low: 0, graph_high: 20,
  test_results: [{ result_date: `2026-0${id}-10T10:30:00`, value: 5, visited: true }], ...more,
})

test.each([
  [[5, 7, 9], 'increasing'], [[9, 7, 5], 'decreasing'], [[7, 9, 5], undefined], [[5, 7], undefined], [[null, 7, 9], undefined],
])('three results %j, newest first, are a trend: %s', (values, trend) => {
  const results = values.map((value, place) => ({ value, result_date: `2026-0${9 - place}-01` }))
  expect(labTrend([...results].reverse())).toBe(trend)
})

test.each([
  ['at its limit', { most_recent_value: 10 }, { abnormal: false, isReferenceRangeEmpty: false }],
  ['above it', { most_recent_value: '10.1' }, { abnormal: true }],
  ['below an open range', { most_recent_value: 2, reference_low: 3, reference_high: null }, { abnormal: true, isUndetermined: true }],
  ['that no result tells', { test_results: null as never }, { recent: false, result_date: '' }],
  ['without a scale', { graph_high: undefined }, { isReferenceRangeEmpty: true, isUndetermined: false }],
  ['with a result that has no date', {
    test_results: [{ result_date: null as never, value: 1 }, { result_date: '2026-02-01', value: 5 }],
  }, { result_date: '2026-02-01' }],
  ['in words', {
    most_recent_value: 'positive', test_results: [
      { result_date: '2026-01-01', value: 'negative', is_normal: true }, { result_date: '2026-02-01', value: 'positive', is_normal: false },
    ],
  }, { abnormal: true, isNonNumeric: true, recent: true, result_date: '2026-02-01' }],
])('a value %s', (_, record, item) => expect(labItem(lab(1, 'Iron', record))).toMatchObject(item))

test('within a timeframe a test shows how it was then, and is judged by that', () => {
  const results = [{ result_date: '2026-02-10', value: 5 }, { result_date: '2026-06-30T10:30:00', value: 7 }, { result_date: '2026-12-01', value: 11 }]
  const item = labItem(lab(1, 'Iron', { most_recent_value: 11, test_results: results }))
  const then = { ...unfiltered(), endDate: '2026-06-30' }
  expect(filteredLabs([item], then)).toMatchObject([{ value: 7, abnormal: false, result_date: '2026-06-30T10:30:00', report: { test_results: results } }])
  expect([filteredLabs([item], { ...then, isNormal: false }), filteredLabs([item], unfiltered())[0]?.value]).toEqual([[], 11])
})

test('the lists are searched, filtered and sorted, and stay whole', () => {
  const all = [lab(1, 'Iron'), lab(2, 'Zinc', { most_recent_value: 11 }), lab(3, 'copper')]
  const labs = all.map(labItem)
  const panels = [panelItem({ id: 1, name: 'Metals', result_date: '2026-03-10', status: '', lab_data: all })]
  const names = (changes: object, newLabs = false) =>
    filteredLabs(labs, { ...unfiltered(), ...changes }, newLabs).map(({ report }) => report.name)

  expect(names({})).toEqual(['copper', 'Zinc', 'Iron'])
  expect(names({ orderBy: '1' })).toEqual(['copper', 'Iron', 'Zinc'])
  expect(names({ isNormal: false })).toEqual(['Zinc'])
  expect(names({ startDate: '2026-02-10', endDate: '2026-02-10' })).toEqual(['Zinc'])
  expect(names({ testType: [{ id: 1, display_text: 'Iron' }] })).toEqual(['Iron'])
  labs[0]!.recent = true
  expect(names({}, true)).toEqual(['Iron', 'copper', 'Zinc'])

  const found = (search: string) => filteredPanels(panels, { ...unfiltered(), search })[0]?.labs.length
  expect([found('metal'), found('zin'), found('gold')]).toEqual([3, 1, undefined])
  expect(panels[0]!.labs).toHaveLength(3)
  const awaited = [panelItem({ id: 2, name: 'Lipids', result_date: '2026-03-10', status: '', lab_data: null as never })]
  expect([{}, { isNormal: false }].map((changes) => filteredPanels(awaited, { ...unfiltered(), ...changes }).length)).toEqual([1, 0])
  expect(filterCount({ ...unfiltered(), isNormal: false, endDate: '2026-02-10', search: 'zinc' })).toBe(2)
})
