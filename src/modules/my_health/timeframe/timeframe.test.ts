/*
 * Checks the order of a timeframe's days, its open ends and the ban on future days, counting from
 * today so that the cases hold on any date.
 */
import { expect, test } from 'vitest'
import moment from '@/core/texts/moment'
import { isPossible } from './timeframe'

test.each([
  [-9, 0, true], [0, 0, true], [undefined, -9, true], [undefined, undefined, true], [0, -9, false], [1, undefined, false], [-9, 1, false],
])('a list can be limited from day %s to day %s, today being 0: %s', (start, end, possible) => {
  // Undefined leaves that end of the timeframe open.
  const day = (days?: number) => days === undefined ? undefined : moment().add(days, 'days')
  expect(isPossible({ startDate: day(start), endDate: day(end) })).toBe(possible)
})
