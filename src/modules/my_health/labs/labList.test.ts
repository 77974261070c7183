import { expect, test } from 'vitest'
import '@/shared/filters/dates'
import type { LabTest } from './lab'
import { filterCount, filteredLabs, filteredPanels, isHealthyResult, labItem, labTrend, panelItem, testsOf, unfiltered } from './labList'

/** 10:30 in the local time zone, as a time in UTC. */
const morningOf = (day: string) => new Date(`${day}T10:30`).toISOString()
const lab = (id: number, name: string, more: Partial<LabTest> = {}): LabTest => ({
  id, name, most_recent_value: 5, reference_low: 0, reference_high: 10, graph_low: 0, graph_high: 20,
  test_results: [{ result_date: morningOf(`2026-0${id}-10`), value: 5, visited: true }], ...more,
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
  ['below an open range', { most_recent_value: 2, reference_low: 3, reference_high: null }, { abnormal: true, isUndetermined: false }],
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
  ['before one that is still to come', {
    most_recent_value: 'positive', test_results: [{ result_date: '2026-01-01', value: 'positive', is_normal: false }, { result_date: '2026-02-01', value: null }],
  }, { abnormal: true }],
  ['that was corrected', {
    most_recent_value: 'positive', test_results: [{ result_date: '2026-01-01', value: 'negative', is_normal: true }, { result_date: '2026-01-01', value: 'positive', is_normal: false }],
  }, { abnormal: true }],
  ['in words, after one that was a number', { most_recent_value: 'See note' }, { isNonNumeric: false }],
])('a value %s', (_, record, item) => expect(labItem(lab(1, 'Iron', record))).toMatchObject(item))

const SCALE = { graph_low: 0, graph_high: 20 }
test.each<[string, range: Partial<LabTest>, value: string | number | null, is_normal: boolean | null, expected?: boolean]>([
  ['on its scale, whatever the laboratory says', { reference_low: 4, reference_high: 10, ...SCALE }, 5, false, true],
  ['above it', { reference_low: 4, reference_high: 10, ...SCALE }, '10.1', true, false],
  ['of thousands, written with a comma', { reference_low: '1,000', reference_high: '2,000', ...SCALE }, '1,240', null, true],
  ['above a range without a scale', { reference_low: 4, reference_high: 10 }, 12, null, false],
  ['in such a range, and nobody says more', { reference_low: 4, reference_high: 10 }, 5, null, true],
  ['in such a range, and the laboratory calls it abnormal', { reference_low: 4, reference_high: 10 }, 5, false, false],
  ['below a range with a lower end', { reference_low: 60 }, 41, null, false],
  ['above it, as the laboratory says', { reference_low: 60, reference_high: null }, 92, true, true],
  ['above it, and nobody says more', { reference_low: 60 }, 92, null, undefined],
  ['above a range with an upper end', { reference_high: 99 }, 128, true, false],
  ['below 0, where the range begins there', { reference_low: 0 }, -1, null, false],
  ['whose range stands in words', { graph_range: '60 or higher' }, 41, false, false],
  ['without any range', {}, 41, null, undefined],
  ['in words', { reference_low: 60 }, 'positive', false, false],
  ['in words that nobody has judged', {}, 'positive', null, undefined],
  ['above its range, as far as an instrument measures', { reference_low: 10, reference_high: 300, ...SCALE }, '>600', true, false],
  ['that may be in its range or below it', { reference_low: 4, reference_high: 10, ...SCALE }, '< 5', false, false],
  ['of which nobody has said more', { reference_low: 4, reference_high: 10, ...SCALE }, '<5', null, undefined],
  ['with the laboratory\'s flag beside it', { reference_low: 80, reference_high: 100 }, '38 (LL)', null, false],
  ['with a flag before it', { reference_low: 80, reference_high: 100 }, 'H 312', null, false],
  ['that is flagged for somebody\'s age', { reference_low: 12, reference_high: 17.5, ...SCALE }, '12.8 L', true, false],
  ['with a flag right behind it', { reference_low: 0, reference_high: 10, ...SCALE }, '9H*', null, false],
  ['with a flag in full', { reference_low: 0, reference_high: 10, ...SCALE }, '9 (High)', null, false],
  ['that is no single number, with a flag', {}, '20-40 H', null, false],
  ['with a star, which may be a flag', { reference_low: 0, reference_high: 10, ...SCALE }, '9*', null, undefined],
  ['in words that begin like a flag', {}, 'H PYLORI NOT DETECTED', null, undefined],
  ['in words that end like a flag', {}, 'NO GROWTH 24 H', null, undefined],
  ['with a unit that ends like a flag', { reference_low: 0, reference_high: 10 }, '6.8 10³/µL', true, true],
  ['whose range was left at 0', { reference_low: 0, reference_high: 0, graph_low: 0, graph_high: 0 }, 95, true, true],
  ['where nothing is healthy but 0', { reference_low: 0, reference_high: 0, ...SCALE }, 1, null, false],
  ['judged in a text', {}, 95, 'false' as never, false],
  ['that is still to come', { reference_low: 60, ...SCALE }, null, null, undefined],
])('a result %s', (_, range, value, is_normal, expected) => {
  expect(isHealthyResult({ value, is_normal }, { id: 1, name: '', most_recent_value: value, test_results: [], ...range })).toBe(expected)
})

test('each test is listed once in each of its units, from whichever of the four lists, with all of its results', () => {
  const [old] = lab(1, 'Iron').test_results
  const newer = lab(1, 'Iron', { test_results: [{ result_date: '2026-08-01', value: 7 }, { ...old!, value: '5' }] })
  const all = {
    test_results: [lab(2, 'Zinc'), lab(1, 'Iron'), lab(2, 'Zinc', { unit: 'µg/dL' })], lab_data: [lab(2, 'Zinc', { unit: '\u03bcg / dl' }), lab(2, 'Zinc', { unit: 'mcg/dL' })],
    additional_results: [{ ...newer, id: '1' as never }],
    pending_range_results: [lab(3, 'Copper'), lab(1, 'Iron', { test_results: [{ result_date: '2025-08-01', value: 3 }] }), lab(2, 'Zinc', { unit: 'µmol/L', test_results: [{ result_date: '2025-08-01', value: 11 }] })],
  }
  expect(testsOf(all).map(({ name, test_results }) => [name, ...test_results.map(({ value }) => value)])).toEqual([['Iron', 7, '5', 3], ['Zinc', 5], ['Copper', 5], ['Zinc', 11]])
  expect(testsOf(null)).toEqual([])
})

test('within a timeframe a test shows how it was then, and is judged by that', () => {
  const then = { ...unfiltered(), endDate: '2026-06-30' }
  const result_date = morningOf(then.endDate)
  const results = [{ result_date: '2026-02-10', value: 5 }, { result_date, value: 7 }, { result_date: '2026-12-01', value: 11 }]
  const item = labItem(lab(1, 'Iron', { most_recent_value: 11, test_results: results }))
  expect(filteredLabs([item], then)).toMatchObject([{ value: 7, abnormal: false, result_date, report: { test_results: results } }])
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
  expect(names({ isAbnormal: false })).toEqual(['copper', 'Iron'])
  expect(names({ startDate: '2026-02-10', endDate: '2026-02-10' })).toEqual(['Zinc'])
  expect(names({ testType: [{ id: 1, display_text: 'Iron' }] })).toEqual(['Iron'])
  expect(names({ testType: [{ id: '1' as never, display_text: 'Iron' }] })).toEqual(['Iron'])
  labs[0]!.recent = true
  expect(names({}, true)).toEqual(['Iron', 'copper', 'Zinc'])

  const found = (search: string) => filteredPanels(panels, { ...unfiltered(), search })[0]?.labs.length
  expect([found('metal'), found('zin'), found('gold')]).toEqual([3, 1, undefined])
  expect(panels[0]!.labs).toHaveLength(3)
  const awaited = [panelItem({ id: 2, name: 'Lipids', result_date: '2026-03-10', status: '', lab_data: null as never })]
  expect([{}, { isNormal: false }].map((changes) => filteredPanels(awaited, { ...unfiltered(), ...changes }).length)).toEqual([1, 0])
  expect(filterCount({ ...unfiltered(), isNormal: false, endDate: '2026-02-10', search: 'zinc' })).toBe(2)
})
