/*
 * Checks the shared filters through `Orvia.filters`, where the imported filter modules register
 * theirs as a side effect of loading. The first table calls the filters while this file loads, so
 * the imports must have run by then. The clock, the time zone and `isMobileView` are shared state,
 * which the tests that depend on them set for themselves.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '../commonUtils'
import { contains } from '@/core/texts/contains'
import './dates'
import './highlightSearchText'
import './numbers'
import './records'
import './texts'
import './toSentanceCase'
import './toTitleCase'
import './username'

const { filters } = Orvia
// Runs after a failed test too, so a fake clock can't leak into the next one.
afterEach(() => vi.useRealTimers())

// Each result is computed before any test starts, so a filter that throws here stops the whole
// file, not one row. 1.005 has three decimals: with the epsilon added, a hundred times it reaches
// 100.5 and rounds to 101, hence "1.01". `massConversion` takes the target unit before the source,
// so 100 pounds become 45.3592 kilograms.
test.each([
  [filters.tel(' 2133734253 '), '(213) 373-4253'],
  [filters.tel('213373425'), '213373425'],
  [filters.tel(null), ''],
  [filters.decimalNumber(2.5), '2.5'],
  [filters.decimalNumber(1.005), '1.01'],
  [filters.decimalNumber(10.999), '11.00'],
  [filters.decimalNumber(1.23456, 3), '1.235'],
  [filters.toFeetInch(1778, 'mm'), '5\'10"'],
  [filters.toFeetInch(182.88, 'cm'), '6\''],
  [filters.massConversion(100, 'kg', 'lbs').toFixed(4), '45.3592'],
  [filters.remNeg(-12.5), '($12.50)'],
  [filters.remNeg(1234), '$1,234.00'],
  [filters.remNeg(null), '$0.00'],
  [filters.remNeg('1,240.50'), '$1,240.50'],
  [filters.remNeg('no'), ''],
  [filters.priceFormat('12.50'), '12.5'],
  [filters.toTitleCase("o'brien-smith JOSÉ"), "O'brien-Smith José"],
  [filters.ovTruncate('0123456789', 10), '0123456789'],
  [filters.ovTruncate('0123456789', 9), '012345678...'],
  [filters.stripURLProtocol('https://a.example/b'), 'a.example/b'],
  [filters.isEmpty({ $key: 1 }), true],
  [filters.isEmpty([]), false],
  [filters.toLocalTime(undefined), ''],
  [filters.toChar(1), 'A'],
])('%s', (result, expected) => { expect(result).toBe(expected) })

test('more than 26 answers have no letters', () => { expect(() => filters.toChar(27)).toThrow(RangeError) })

// In the last column `<>` and `</>` stand for the highlight span. The marked part is cut from the
// original text, so "perez" marks "Pérez" with its accent, and marked and unmarked parts are both
// escaped.
test.each([
  ['Hannah Anderson', 'an', 'H<>an</>nah <>An</>derson'],
  ['Dr. (A) <b>', '(a)', 'Dr. <>(A)</> &lt;b&gt;'],
  ['a.b', '.', 'a<>.</>b'],
  ['Tom & Co', undefined, 'Tom &amp; Co'],
  ['Children\'s Aspirin', 'children’s', '<>Children&#39;s</> Aspirin'],
  ['José Pérez', 'perez', 'José <>Pérez</>'],
  [null, 'an', ''],
])('%s, looked up by %s', (text, term, marked) => {
  const html = String(filters.highlightSearchText(text, term))
  expect(html.replaceAll('<span class="highlight-text">', '<>').replaceAll('</span>', '</>')).toBe(marked)
})

// What is typed may differ in apostrophes, accents, case, or a full stop and space at the end. An
// empty search matches too.
test.each([['Children\'s Aspirin', 'Children’s'], ['Crohn’s Disease', 'crohn\'s '], ['Cardiología', 'cardiologia'], ['Jose', 'josé'], ['Lisinopril', 'Lisinopril. '], ['Asthma', '']])('%s is found by "%s"', (name, typed) => {
  expect(contains(name, typed)).toBe(true)
})

test('names are shorter on the phone', () => {
  Orvia.rootScope.isMobileView = false
  expect(filters.username('Jane Q Doe')).toBe('Jane Q D.')
  Orvia.rootScope.isMobileView = true
  expect(filters.username('Jane  Q Doe ')).toBe('Jane Q.D.')
  // A single name has nothing to shorten and comes back with its spaces.
  expect(filters.username(' Jane ')).toBe(' Jane ')
})

test('where there is no date, nothing stands', () => {
  // The first three are falsy and return early in both filters. The last is a day that doesn't
  // exist but a truthy string, so it gets as far as being formatted.
  const dates = [undefined, null, '', '2026-02-31']
  expect(dates.map((date) => filters.convertFormat(date, undefined, 'MM/DD/YYYY') + filters.toLocalTime(date))).toEqual(['', '', '', ''])
})

test('a time follows the member\'s clock, a day stays the day that it is', () => {
  vi.stubEnv('TZ', 'America/New_York')
  // New York is five hours behind UTC in December, so 03:00 and 00:00 UTC are 22:00 and 19:00 on
  // the 4th. The last value has no time and is read as a local day, so it stays the 5th.
  expect(['2026-12-05T03:00:00Z', '2026-12-05T00:00:00Z', '2026-12-05'].map((date) => filters.toLocalTime(date)))
    .toEqual(['12/04/2026', '12/04/2026', '12/05/2026'])
  vi.unstubAllEnvs()
})

test('a time is told by its distance within a day, else by the calendar', () => {
  const now = new Date(2025, 2, 12, 15)
  vi.useFakeTimers({ now })
  const hoursAgo = (hours: number) => new Date(now.getTime() - hours * 3_600_000).toISOString()
  // 23 hours are 0 whole days, so the distance is told, and moment rounds it to "a day ago". 25
  // hours are 1 whole day and go to the calendar.
  expect(filters.toSmartDateTime(hoursAgo(23))).toBe('a day ago')
  expect(filters.toSmartDateTime(hoursAgo(1))).toBe('an hour ago')
  expect(filters.toSmartDateTime(hoursAgo(25))).toMatch(/^Yesterday/)
  expect(filters.toSmartDateTime(hoursAgo(0.1), undefined, true)).toMatch(/^Today/)
  expect(['2025-03-12', '2025-03-11', '2025-03-10', '2025-01-02'].map((day) => filters.toSmartDateTime(day)))
    .toEqual(['Today', 'Yesterday', 'Last Monday', '01/02/2025'])
})
