import { afterEach, expect, test } from 'vitest'
import { endOfDay, toDay } from './days'
import moment from './moment'

afterEach(() => { moment.tz.setDefault() })

test.each(['America/Los_Angeles', 'Asia/Tokyo'])('a day stays the same day in %s', (zone) => {
  moment.tz.setDefault(zone)
  expect(toDay('2026-03-02')?.format('YYYY-MM-DD HH:mm')).toBe('2026-03-02 00:00')
  expect(endOfDay('2026-03-02')?.format('YYYY-MM-DD HH:mm')).toBe('2026-03-02 23:59')
})

test('what is no date is none', () => {
  expect([undefined, null, '', '2026-02-31', 'soon'].map((text) => toDay(text))).toEqual(Array(5).fill(undefined))
})
