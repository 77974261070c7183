/*
 * Sets moment's default zone, reads dates with `toDay`, `endOfDay` and `fromUTC`, and compares the
 * local results; the last test formats days in two languages. The zones lie on both sides of UTC,
 * so a shift either way would show.
 */
import { afterEach, expect, test } from 'vitest'
import '../rest/Divurodarez'
import { endOfDay, fromUTC, shownDay, toDay } from './days'
import moment from './moment'
import { useLanguage } from './texts'

afterEach(() => { moment.tz.setDefault() })

test.each(['America/Los_Angeles', 'Asia/Tokyo'])('a day stays the same day in %s', (zone) => {
  moment.tz.setDefault(zone)
  expect(toDay('2026-03-02')?.format('YYYY-MM-DD HH:mm')).toBe('2026-03-02 00:00')
  expect(endOfDay('2026-03-02')?.format('YYYY-MM-DD HH:mm')).toBe('2026-03-02 23:59')
})

test.each(['Pacific/Honolulu', 'America/New_York', 'Asia/Tokyo'])('a day that came as its first moment is that day in %s', (zone) => {
  moment.tz.setDefault(zone)
  // Read as an instant, midnight in UTC would be 14:00 on 1 March in Honolulu. Four texts through
  // two functions give eight days.
  const days = ['2026-03-02', '2026-03-02T00:00:00', '2026-03-02T00:00:00Z', '2026-03-02 00:00:00.000+00:00'].flatMap((text) => [toDay(text), fromUTC(text)])
  expect(days.map((day) => day?.format('YYYY-MM-DD HH:mm'))).toEqual(Array(8).fill('2026-03-02 00:00'))
})

// All three are 06:30 in UTC, so 01:30 in New York, where the clocks go forward half an hour
// later.
test.each(['2026-03-08T06:30:00', '2026-03-08T06:30:00Z', '2026-03-07T22:30:00-08:00'])('a time counts in UTC unless it says otherwise: %s', (time) => {
  moment.tz.setDefault('America/New_York')
  expect(fromUTC(time)?.format('YYYY-MM-DD HH:mm')).toBe('2026-03-08 01:30')
})

test('what is no date is none', () => {
  expect([undefined, null, '', '2026-02-31', 'soon'].map((text) => toDay(text))).toEqual(Array(5).fill(undefined))
})

test.each([['en', '05/06/2026'], ['es', '6\u00a0de\u00a0mayo de\u00a02026']])('a day reads as people write it in %s', async (language, text) => {
  await useLanguage(language)
  expect(['2026-05-06', moment('2026-05-06T22:00'), null].map(shownDay)).toEqual([text, text, undefined])
})
