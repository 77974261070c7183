/*
 * Checks the team's days and bookable times as members in several time zones see them, with a
 * fixed time for now and moment's default zone as the member's.
 */
import { afterEach, expect, test } from 'vitest'
import moment from '@/core/texts/moment'
import { freeTimes, supportDays, teamDate } from './supportDays'

/**
 * Monday to Friday, 9:00 to 17:00 in New York: Monday starts at 1 * 1440 + 540 = 1980 minutes.
 */
const schedule = { intervals: [1, 2, 3, 4, 5].map((day) => ({ start_time: day * 1440 + 540, end_time: day * 1440 + 1020 })) }
afterEach(() => { moment.tz.setDefault() })

test.each([
  ['on a Wednesday after hours, Thursday is next', 'America/New_York', '2027-01-06T18:00', 'Thu 09:00'],
  ['on a Saturday, Monday is next', 'America/New_York', '2027-01-09T10:00', 'Mon 09:00'],
  ['where the clocks don\'t change, the team\'s do', 'America/Phoenix', '2027-03-13T10:00', 'Mon 06:00'],
  ['in Los Angeles it is three hours earlier', 'America/Los_Angeles', '2027-07-05T05:00', 'Mon 06:00'],
])('%s', (_, zone, now, first) => {
  moment.tz.setDefault(zone)
  const days = supportDays(schedule, moment(now))
  expect(days).toHaveLength(7)
  expect(days[0]!.startDateTime.tz(zone).format('ddd HH:mm')).toBe(first)
})

test('a time that is near or taken is not offered, and no schedule has no days', () => {
  moment.tz.setDefault('America/Los_Angeles')
  const now = moment('2027-01-06T15:10:00-05:00')
  const [day] = supportDays(schedule, now)
  // Times without a zone are in UTC.
  const times = freeTimes(day!, ['2027-01-06T21:00:00'], now)
  // At 15:10 in New York the earliest call is at 15:40, which rules out 15:30. 16:00 is 21:00 in
  // UTC and taken, and 17:00 is the end, so 16:30 is left.
  expect(times.map((time) => time.utc().format('HH:mm'))).toEqual(['21:30'])
  expect(supportDays({ intervals: [] })).toEqual([])
})

test('in Guam the team is asked about its own date, not the next one', () => {
  moment.tz.setDefault('Pacific/Guam')
  const [day] = supportDays(schedule, moment('2027-01-06T20:00'))
  // 9:00 on Wednesday in New York is midnight on Thursday in Guam. `tz()` changes a moment in
  // place, hence the clone.
  expect([day!.startDateTime.clone().tz('Pacific/Guam').format('ddd HH:mm'), teamDate(day!)]).toEqual(['Thu 00:00', '2027-01-06'])
})
