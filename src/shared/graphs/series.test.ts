import { expect, test } from 'vitest'
import { devicePoints, isHealthy } from './series'

const shown = (...series: Parameters<typeof devicePoints>) =>
  devicePoints(...series).map(({ date, value }) => [date, value])

test('readings stand at the clock of the place where they were taken; none is no reading', () => {
  expect(shown([
    { date_timestamp: '2025-03-02T23:30:00-08:00', data: 70 },
    { date_timestamp: '2025-03-01T08:00:00+09:00', data: 60 },
    { date_timestamp: '2025-03-03T08:00:00Z', data: 0 },
    { date_timestamp: null!, data: 80 },
  ], 'DayView')).toEqual([['2025-03-01 08:00:00', 60], ['2025-03-02 23:30:00', 70]])
})

test('a year shows the mean of each month', () => {
  expect(shown([
    { date_timestamp: '2025-02-03T08:00:00Z', data: 5 },
    { date_timestamp: '2025-01-03T08:00:00Z', data: 10 },
    { date_timestamp: '2025-01-20T08:00:00Z', data: 21 },
    { date_timestamp: '2025-01-21T08:00:00Z', data: 0 },
    // The mean rounds to 0, which means no reading.
    { date_timestamp: '2025-03-01T08:00:00Z', data: .4 },
  ], 'YearView')).toEqual([['2025-01-01', 16], ['2025-02-01', 5]])
})

test.each([
  [99, { min: 0, max: 99 }, true], [100, { min: 0, max: 99 }, false], [-1, { min: 0, max: 99 }, false],
  [1, { max: 99 }, true], [1, { min: 0 }, true], [-1, { min: 0 }, false], [1, {}, false],
])('%d within %o is healthy: %s', (value, band, expected) => {
  expect(isHealthy(value, band)).toBe(expected)
})
