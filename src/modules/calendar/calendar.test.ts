import { expect, test, vi } from 'vitest'
import '@/services'
import { ApiError } from '@/core/rest/client'
import moment from '@/core/texts/moment'
import { bodyOf, newEvent, orderError, scopesOf } from './add_edit_calendar_event/eventForm'
import type { CalendarEvent, CalendarEventBody, CalendarEventChoices } from './calendarRecords'
import { eventFacts, notesOf, reasonOf } from './eventFacts'
import { readDays, timesOf, withFreeDays } from './health_calendar_events_list/days'
import { monthOf } from './health_calendar_months/months'

test.each([
  ['2026-02-01', 35, '2026-01-25'], ['2027-02-01', 35, '2027-01-31'], ['2027-01-01', 42, '2026-12-27'],
])('a month shows whole weeks: %s', (first, count, from) => {
  const { days } = monthOf(first)
  expect([days.length, days[0]!.key, days[0]!.isOutside]).toEqual([count, from, true])
})

test('free days between two events fold into one entry', () => {
  const event = { start_time: '09:00:00' } as never
  const days = readDays({ '2027-01-12': [event], '2027-01-05': [null, event], '2027-01-06': null, '2027-01-07': [event] })
  expect(withFreeDays(days).map((entry) => entry.events ? entry.date : [entry.date, entry.until])).toEqual([
    '2027-01-05', ['2027-01-06', '2027-01-06'], '2027-01-07', ['2027-01-08', '2027-01-11'], '2027-01-12',
  ])
})

test.each([
  ['00:00:00', '23:59:59', ['All Day']], ['00:00:00', '10:00:00', ['12:00am', '10:00am']], ['17:30:00', '19:00:00', ['5:30pm', '7:00pm']],
])('an event from %s to %s', (start_time, end_time, shown) => {
  expect(timesOf({ start_time, end_time })).toEqual(shown)
})

test('an evening that has begun the next day in UTC keeps its day and hour', () => {
  vi.stubEnv('TZ', 'America/New_York')
  const facts = eventFacts({ start_datetime: '2027-01-05T23:00:00Z', end_datetime: '2027-01-06T00:00:00Z' } as CalendarEvent)
  expect(facts.map(([, value]) => value.replaceAll('\u00a0', ' '))).toEqual(['Tues, January 5, 2027', '6:00 pm - 7:00 pm'])
  vi.unstubAllEnvs()
})

const choices = {
  default_status: 3, default_alert_time_frame: 1, frequency_choices: [{ id: 2, display_text: 'Weekly' }],
  weekday_choices: [1, 2, 3, 4, 5, 6, 7].map((id) => ({ id, display_text: '' })),
  update_option_fields_mapping: { all_not_allowed_fields: ['start_date'], current_not_allowed_fields: ['interval'] },
} as CalendarEventChoices

test('a new event lasts an hour, and has no times once it takes all day', () => {
  const form = newEvent(choices, moment('2027-01-05T23:30:00'))
  expect(bodyOf(form, choices)).toMatchObject({ start_date: '2027-01-05', start_time: '23:30:00', end_date: '2027-01-06', end_time: '00:30:00', frequency: 0 })
  expect(bodyOf({ ...form, all_day: true }, choices)).not.toHaveProperty('start_time')
  expect(orderError({ ...form, end_date: moment('2027-01-04') })).toBe('date')
})

test.each([
  [{ dtend: '2027-03-01' }, ['all']], [{ notes: 'x' }, ['current', 'following', 'all']], [{ interval: 2 }, ['following', 'all']],
  [{ start_date: '2027-01-06' }, ['current', 'following']], [{ start_date: '2027-01-06' }, ['current', 'following', 'all'], null],
])('what a change of %o to a series may mean: %o', (change, scopes, mapping = choices.update_option_fields_mapping) => {
  const before = { start_date: '2027-01-05', interval: 1 } as CalendarEventBody
  expect(scopesOf(before, { ...before, ...change }, { ...choices, update_option_fields_mapping: mapping })).toEqual(scopes)
})

test.each([
  ['call if pulse <rest or> 100', 'call if pulse &lt;rest or> 100'], ['below <b 60', 'below &lt;b 60'],
  ['Bring your <b>readings</b>.<br/><a href="https://x.test">Map</a>', 'Bring your <b>readings</b>.<br/><a href="https://x.test">Map</a>'],
  ['<div class="a">Fast</div>', '<div class="a">Fast</div>'], ['Ask <Dr. Lee>, see <title>', 'Ask &lt;Dr. Lee>, see &lt;title>'],
  ['At <address>.<br class="">Bring <b>ID</b>', 'At &lt;address>.<br class="">Bring <b>ID</b>'],
])('notes keep what was written: %s', (notes, shown) => {
  expect(notesOf({ notes } as CalendarEvent)).toBe(shown)
})

test.each([[400, 'Too late.'], [409, 'Too late.'], [500, 'It failed.']])('why a question or change was refused with %d: %s', (status, shown) => {
  const error = new ApiError(status, { status, data: { data: { status: ['Too late.'] } }, config: { url: '', method: 'PUT', params: {} } })
  expect(reasonOf(error, 'It failed.')).toBe(shown)
})
