import { expect, test } from 'vitest'
import { lineChart, longestStep } from './linePlot'
import { devicePoints, isHealthy, labPoints } from './series'
import type { PlotPoint } from './series'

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

test('a week shows the readings of a day in their order, even if the newest comes first', () => {
  const readings = [12, 9, 7].map((hour) => ({ date_timestamp: `2025-03-02T${String(hour).padStart(2, '0')}:00:00Z`, data: hour }))
  expect(shown(readings, 'WeekView').map(([, value]) => value)).toEqual([7, 9, 12])
})

test('on the day when clocks go back, the repeated hour comes after the first one', () => {
  const points = devicePoints([
    { date_timestamp: '2026-11-01T01:10:00-05:00', data: 90 }, { date_timestamp: '2026-11-01T01:50:00-04:00', data: 180 },
  ], 'DayView')
  expect([points.map(({ value }) => value), points[1]!.at - points[0]!.at]).toEqual([[180, 90], 20 * 60_000])
})

const HOUR = 60
test.each([
  ['a sensor that was out of reach', [0, 5, 10, 15, 20, 5 * HOUR, 5 * HOUR + 5], 30],
  ['a blood pressure taken three times each day', [0, 1, 2, 24 * HOUR, 24 * HOUR + 1, 24 * HOUR + 2, 48 * HOUR], 5 * 24 * HOUR - 10],
  ['a single reading', [0], Infinity],
])('the line of %s spans %i minutes', (_, minutes, longest) => {
  expect(longestStep(minutes.map((minute) => ({ at: minute * 60_000 }) as PlotPoint)) / 60_000).toBe(longest)
})

test('in a long series, two readings between two gaps have bullets, as no line would show them', () => {
  const turns = [...Array(200).keys()].filter((turn) => turn < 60 || turn === 100 || turn === 101 || turn > 140)
  const points = turns.map((turn) => ({ at: turn * 300_000, value: 97 }) as PlotPoint)
  const { data } = lineChart({ points, band: {}, hasLine: true, hasGaps: true, label: String }, [0, points.length - 1])
  const scale = { getPixelForValue: (at: number) => at / 300_000 }
  const radius = data.datasets[0]!.pointRadius as (point: object) => number
  expect(turns.filter((_, dataIndex) => radius({ chart: { scales: { x: scale, y: scale } }, dataIndex }))).toEqual([100, 101])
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

test.each([[12, undefined, '12.00 mIU/L'], [0.004, undefined, '0.004 mIU/L'], [0.04, '<0.04', '<0.04 mIU/L'], [1240, '1,240', '1240.00 mIU/L']])(
  'a result of %d, written as %s, reads %s', (value, written, text) => {
    expect(labPoints([{ date: '2026-02-01', value, written, unit: 'mIU/L' }])[0]!.text).toBe(text)
  })

test.each([
  [99, { min: 0, max: 99 }, true], [100, { min: 0, max: 99 }, false], [-1, { min: 0, max: 99 }, false],
  [1, { max: 99 }, true], [1, { min: 0 }, true], [-1, { min: 0 }, false], [1, {}, false],
])('%d within %o is healthy: %s', (value, band, expected) => {
  expect(isHealthy(value, band)).toBe(expected)
})
