/*
 * Runs the calendar event form against mocked calendar calls and a faked date. The first tests
 * move start and end in turn and compare the dates and times that result, above all around
 * midnight. The later ones save while answers get lost or the event has changed elsewhere, and
 * check which request goes out and how often. The forms share one effect scope, `screen`, which
 * has to be stopped before the next form opens, and spies on the same service objects.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { isTypedAtStake } from '@/core/askToLeave'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import moment from '@/core/texts/moment'
import '@/services'
import '@/modules/kinfold/checkUnsavedForms'
import { readTime, showTime } from '@/shared/forms/timeFormat'
import '../calendarService'
import { CalendarEventAddEditCtrl } from './CalendarEventAddEditCtrl'
import { readEvent, repeatDaysOf, weeklyOf } from './eventForm'

/**
 * Ids run from 1 for Monday to 7 for Sunday, as the tests below expect 2 for a Tuesday and 5 for a
 * Friday.
 */
const weekdays = Array.from({ length: 7 }, (_, at) => ({ id: at + 1, display_text: '' }))
// Opening a form waits for these choices, so they are mocked for the whole file. The test that
// moves a weekly event puts its own in their place.
vi.spyOn(Orvia.services.calendarService, 'getEventDetailsChoices').mockResolvedValue({
  weekday_choices: weekdays, frequency_choices: [], status_choices: [], alert_choices: [],
  update_option_fields_mapping: { all_not_allowed_fields: [], current_not_allowed_fields: [] },
} as never)

let screen = effectScope()
async function openForm(now: string, params = {}) {
  // Only `Date` is faked. With faked timers as well, `flushPromises` could wait forever.
  vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] })
  // Ends the effects of the form before, so that its computed values and its guard against leaving
  // don't live on beside the new one.
  screen.stop()
  screen = effectScope()
  const vm = screen.run(() => CalendarEventAddEditCtrl(Orvia.services, { params }))!
  await flushPromises()
  const fields = vm.fields!
  // Gives start date, end date, start time and end time in one string. Empty times leave spaces at
  // the end, which the tests of whole days trim. An empty date would show as the faked today,
  // because `moment(undefined)` is now.
  const shown = () => [fields.start_date, fields.end_date].map((date) => moment(date).format('MM-DD'))
    .concat(showTime(fields.start_time), showTime(fields.end_time)).join(' ')
  return { vm, fields, shown }
}

test('an event keeps its length while another start is typed, also past midnight and back', async () => {
  const { shown, vm } = await openForm('2027-01-05T09:00:00')
  // Passes on each longer beginning of the text, "0", "02", "02:" and so on, as typing does. The
  // end has to follow from the last complete start, not from the unfinished ones.
  const type = (text: string) => { for (const [at] of [...text].entries()) vm.moveTime(readTime(text.slice(0, at + 1))) }
  type('02:00 PM')
  expect(shown()).toBe('01-05 01-05 02:00 PM 03:00 PM')
  // The start moves by nine and a half hours, so the end goes from 3:00 PM to 12:30 AM and takes
  // the end date along by one day. The next start takes that day back.
  type('11:30 PM')
  expect(shown()).toBe('01-05 01-06 11:30 PM 12:30 AM')
  type('8:15 am')
  expect(shown()).toBe('01-05 01-05 08:15 AM 09:15 AM')
})

test('an end that was chosen before its start stays', async () => {
  const { shown, vm } = await openForm('2027-01-05T09:00:00')
  vm.moveEnd(readTime('8:00 AM'))
  // With the old start of 9:00 the end at 8:00 was out of order, so `moveTime` leaves it alone.
  // From 7:00 to 8:00 the order is right, and the next move shifts the end by six hours to 2:00
  // PM.
  vm.moveTime(readTime('7:00 AM'))
  expect(shown()).toBe('01-05 01-05 07:00 AM 08:00 AM')
  vm.moveTime(readTime('1:00 PM'))
  expect(shown()).toBe('01-05 01-05 01:00 PM 02:00 PM')
})

test('a quarter of an hour before midnight doesn\'t become a whole day', async () => {
  const { shown, vm } = await openForm('2027-01-05T09:00:00')
  vm.moveTime(readTime('11:30 PM'))
  vm.moveEnd(readTime('12:45 AM'))
  expect(shown()).toBe('01-05 01-06 11:30 PM 12:45 AM')
  // The end is after the start again, so `bringBack` takes off the day that was carried. If it
  // stayed, the event would last 24 hours and 15 minutes.
  vm.moveEnd(readTime('11:45 PM'))
  expect(shown()).toBe('01-05 01-05 11:30 PM 11:45 PM')
})

test.each([
  ['2027-01-05T09:00:00', '01-08 01-08 09:00 AM 10:00 AM'],
  ['2027-01-05T23:30:00', '01-08 01-09 11:30 PM 12:30 AM'],
])('an emptied end comes back with another start (%s)', async (now, expected) => {
  const { fields, shown, vm } = await openForm(now)
  fields.end_date = undefined
  // Without an end date, `lastDay` works it out from the old start. At 23:30 the end time of 00:30
  // is earlier than the start, so it counts as January 6, and three days later is January 9.
  vm.moveStart(moment('2027-01-08'))
  expect(shown()).toBe(expected)
  fields.end_date = undefined
  // For the start at 23:30 the end moves back by fourteen and a half hours, from 00:30 to 10:00
  // the day before. The worked-out January 9 thus becomes January 8.
  vm.moveTime(readTime('09:00 AM'))
  expect(shown()).toBe('01-08 01-08 09:00 AM 10:00 AM')
})

test('an event that takes all day has both dates when one was emptied', async () => {
  const { fields, shown, vm } = await openForm('2027-01-05T09:00:00')
  fields.end_date = moment('2027-01-07')
  // Empties only the start date. `setAllDay` then fills it from the end date, January 7, which
  // differs from the faked today, so a date left empty would be noticed.
  vm.moveStart(undefined)
  vm.setAllDay(true)
  expect(shown().trim()).toBe('01-07 01-07')
})

test('an hour over midnight takes one day when it takes all of it', async () => {
  const { shown, vm } = await openForm('2027-01-05T23:30:00')
  // The new event runs until 00:30 on January 6, a day the form has counted as carried.
  // `setAllDay` takes it off before it clears the times.
  vm.setAllDay(true)
  expect(shown().trim()).toBe('01-05 01-05')
})

// Clocks go forward on March 14.
test.each([
  ['an hour over midnight', '13T23:30', '14T00:30', '03-13 03-13 11:30 PM 11:45 PM', '03-13 03-14 11:30 PM 07:00 AM', '03-13 03-13'],
  ['a night and the morning after it', '13T20:00', '14T10:00', '03-13 03-14 08:00 PM 11:45 PM', '03-13 03-14 08:00 PM 07:00 AM', '03-13 03-14'],
  ['three days', '12T23:30', '14T00:30', '03-12 03-14 11:30 PM 11:45 PM', '03-12 03-14 11:30 PM 07:00 AM', '03-12 03-14'],
])('a saved event of %s has as many days when its end moves and when it takes all of them', async (_, start, end, later, again, allDay) => {
  // The night to March 14 has only 23 hours in this zone, so days that were counted as spans of 24
  // hours could come out wrong.
  vi.stubEnv('TZ', 'America/New_York')
  const event = { id: 5, start_datetime: `2027-03-${start}:00`, end_datetime: `2027-03-${end}:00`, is_creator: true, editable: true }
  vi.spyOn(Orvia.services.calendarService, 'getSingleEvent').mockResolvedValueOnce(event as never)
  const { shown, vm } = await openForm('2027-01-05T09:00:00', { event_id: '5' })
  // Only the first event ends in the night it began, so only its second day goes away here and
  // comes back with 7:00 AM. The other two keep the dates they were saved with.
  vm.moveEnd(readTime('11:45 PM'))
  expect(shown()).toBe(later)
  vm.moveEnd(readTime('7:00 AM'))
  expect(shown()).toBe(again)
  vm.setAllDay(true)
  expect(shown().trim()).toBe(allDay)
  vi.unstubAllEnvs()
})

/**
 * Steps are functions of the form, because the table below is built before any form is open.
 */
type Step = (vm: CalendarEventAddEditCtrl) => void
const from = (time: string): Step => (vm) => vm.moveTime(readTime(time))
const until = (time: string): Step => (vm) => vm.moveEnd(readTime(time))
const lastDay = (date: string): Step => (vm) => vm.setEndDate(moment(date))
// In the first row `carried` and `nights` start at 1. The end at 11:45 PM sets `carried` to 0 but
// keeps `nights`, so 12:45 AM adds the day again. In the third row the later start has already
// carried the end to January 6, the times are in order, and 7:00 AM adds nothing. In the fourth
// row choosing a date sets both to 0. In the last, 9:00 AM to 8:00 AM isn't a night, though
// `nights` is still 1.
test.each<[string, string, Step[], string]>([
  ['comes back each time', '23:30', [until('11:45 PM'), until('12:45 AM'), until('11:45 PM'), until('12:45 AM')], '01-05 01-06 11:30 PM 12:45 AM'],
  ['comes back though the night begins earlier', '23:00', [from('9:00 PM'), until('2:00 AM')], '01-05 01-06 09:00 PM 02:00 AM'],
  ['comes back only once', '23:30', [until('11:45 PM'), from('11:50 PM'), until('7:00 AM')], '01-05 01-06 11:50 PM 07:00 AM'],
  ['stays away once an end date was chosen', '23:30', [until('11:45 PM'), lastDay('2027-01-07'), lastDay('2027-01-05'), until('7:00 AM')], '01-05 01-05 11:30 PM 07:00 AM'],
  ['doesn\'t come to a morning', '09:00', [from('11:30 PM'), from('9:00 AM'), until('8:00 AM')], '01-05 01-05 09:00 AM 08:00 AM'],
  ['doesn\'t come to a day that is planned at night', '23:30', [from('9:00 AM'), until('8:00 AM')], '01-05 01-05 09:00 AM 08:00 AM'],
])('the second day of a night %s', async (_, now, steps, expected) => {
  const { shown, vm } = await openForm(`2027-01-05T${now}:00`)
  for (const step of steps) step(vm)
  expect(shown()).toBe(expected)
})

test('a second day that was typed stays when the event takes all of it, though its start came and went', async () => {
  const { shown, vm } = await openForm('2027-01-05T20:00:00')
  vm.setEndDate(moment('2027-01-06'))
  vm.moveEnd(readTime('10:00 AM'))
  // The end goes back to 10:00 PM the day before, so `carried` falls to -1. The next line brings
  // it to 0 again, and `setAllDay` finds no day to take off.
  vm.moveTime(readTime('8:00 AM'))
  vm.moveTime(readTime('8:00 PM'))
  vm.setAllDay(true)
  expect(shown().trim()).toBe('01-05 01-06')
})

test('what is chosen beside the fields of the form isn\'t lost without a question either', async () => {
  const { vm } = await openForm('2027-01-05T09:00:00')
  expect(isTypedAtStake()).toBe(false)
  // This bypasses the form's own fields, so the change is noticed only because `isChanged`
  // compares the whole body with the one from loading.
  vm.setEnds(1)
  expect(isTypedAtStake()).toBe(true)
})

test('a weekly event repeats on the day of its start, until days are chosen', async () => {
  // A Tuesday.
  const { fields, vm } = await openForm('2027-01-05T09:00:00')
  const days = () => repeatDaysOf(fields as never, vm.page.data!.choices)
  expect(days()).toEqual([2])
  vm.moveStart(moment('2027-01-08'))
  expect(days()).toEqual([5])
  // Chosen days win over the start date: January 9 is a Saturday, but the days stay 1 and 3.
  fields.repeat_days = [1, 3]
  vm.moveStart(moment('2027-01-09'))
  expect(days()).toEqual([1, 3])
})

test.each(['Weekly', 'Semanal'])('days are asked for where events repeat "%s"', (display_text) => {
  const frequency_choices = [{ id: 1, display_text: '' }, { id: 2, display_text }]
  // The expected 2 is the id of the choice whose text means weekly, in English or Spanish, and not
  // its place in the list.
  expect(weeklyOf({ frequency_choices } as never)).toBe(2)
})

test('an event keeps its alert, though the choice is written otherwise', () => {
  const choices = { weekday_choices: weekdays, status_choices: [], alert_choices: [{ id: 1, display_text: 'None' }, { id: 2, display_text: '15 minutes before' }] }
  // The texts differ only in their capitals, so the event still gets the choice with id 2.
  expect(readEvent({ start_datetime: '2027-01-05T09:00:00', alert_time_frame: '15 Minutes Before' } as never, false, choices as never).alert_time_frame).toBe(2)
})

test('what was corrected after a lost answer reaches the event that was kept', async () => {
  const { calendarService } = Orvia.services
  const lost = new ApiError(504, { data: {}, config: {} } as never)
  const { fields, vm } = await openForm('2027-01-05T09:00:00')
  fields.summary = 'Walk'
  const create = vi.spyOn(calendarService, 'createEvent').mockRejectedValue(lost)
  // The first list is empty and the second request fails. The first save thus gets no answer and
  // can't find out either whether the event was kept.
  const list = vi.spyOn(calendarService, 'getEventList').mockResolvedValueOnce({}).mockRejectedValueOnce(lost)
  await vm.save()

  // `listAlike` compares the start time exactly, so the kept event takes it from the body that was
  // sent.
  const { start_time } = create.mock.lastCall![0]
  const kept = { event_id: 7, summary: 'Walk', start_time, is_recurring: false, event_datetime: `2027-01-05T${start_time}` }
  list.mockResolvedValue({ events: { '2027-01-05': [kept] } } as never)
  vi.spyOn(calendarService, 'getSingleEvent').mockResolvedValue({ id: 7, summary: 'Walk' } as never)
  // A rejected update keeps the save from succeeding, which would lead away from the page.
  const update = vi.spyOn(calendarService, 'updateSingleEvent').mockRejectedValue(lost)
  fields.notes = 'Bring water'
  await vm.save()
  expect(create).toHaveBeenCalledOnce()
  expect(update).toHaveBeenCalledExactlyOnceWith(7, expect.objectContaining({ summary: 'Walk', notes: 'Bring water' }))
})

test('an event isn\'t taken for an older series of its title and hour, which would be overwritten', async () => {
  const { calendarService } = Orvia.services
  const lost = new ApiError(504, { data: {}, config: {} } as never)
  const { fields, vm } = await openForm('2027-01-05T09:00:00')
  Object.assign(fields, { summary: 'Physio', is_recurring: true, start_time: readTime('10:00 AM') })
  // Title, hour and repetition match, and `listAlike` doesn't compare the dates of series. Only
  // its place in the list before the first try shows that this one isn't new.
  const older = { event_id: 4, summary: 'Physio', start_time: '10:00:00', is_recurring: true, event_datetime: '2027-01-07T10:00:00' }
  vi.spyOn(calendarService, 'getEventList').mockReset().mockResolvedValue({ events: { '2027-01-07': [older] } } as never)
  vi.spyOn(calendarService, 'getRecurringEvent').mockReset().mockResolvedValue({ id: 4, summary: 'Physio', interval: 1 } as never)
  const create = vi.spyOn(calendarService, 'createEvent').mockReset().mockRejectedValue(lost)
  const update = vi.spyOn(calendarService, 'updateRecurringEvent').mockReset().mockRejectedValue(lost)
  await vm.save()
  fields.notes = 'Bring shoes'
  await vm.save()
  // The second save creates again instead of correcting event 4.
  expect([create, update].map(({ mock }) => mock.calls.length)).toEqual([2, 0])
})

test('a series whose change got no answer is not split off twice', async () => {
  const { calendarService, modalService } = Orvia.services
  const series = {
    id: 6, summary: 'Refill', start_datetime: '2027-01-20T10:00:00', end_datetime: '2027-01-20T11:00:00', is_creator: true, editable: true, interval: 1, frequency: 3,
  }
  // Answers the loading of the form and, at the end, the request for event 7. The answers queued
  // below come in between.
  const get = vi.spyOn(calendarService, 'getRecurringEvent').mockResolvedValue(series as never)
  screen.stop()
  screen = effectScope()
  const vm = screen.run(() => CalendarEventAddEditCtrl(Orvia.services, {
    params: { event_id: '6', recurring: true, event_datetime: series.start_datetime },
  }))!
  await flushPromises()
  vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve('following') } as never)
  const update = vi.spyOn(calendarService, 'updateRecurringEvent').mockClear().mockRejectedValue(new ApiError(504, { data: {}, config: {} } as never))
  const listOf = (event_id: number) => ({
    events: { '2027-01-20': [{ event_id, summary: 'Refill', start_time: '10:00:00', is_recurring: true, event_datetime: series.start_datetime }] },
  }) as never
  // Before the change the list holds only series 6. Afterwards it holds 7, the part that was split
  // off, which the second save has to find.
  vi.spyOn(calendarService, 'getEventList').mockResolvedValueOnce(listOf(6)).mockResolvedValue(listOf(7))
  // The check whether the occurrence has left its series fails first, then answers 404.
  get.mockResolvedValueOnce(series as never).mockRejectedValueOnce(new ApiError(504, { data: {}, config: {} } as never)).mockRejectedValueOnce(new ApiError(404, { data: {}, config: {} } as never))
  await vm.save()
  const again = vm.save()
  // Closed by hand, as no next page is drawn here.
  screen.stop()
  await again
  expect(update).toHaveBeenCalledOnce()
  expect(get).toHaveBeenLastCalledWith(7, expect.objectContaining({ event_datetime: series.start_datetime }))
})

test('a weekly event moves to the weekday of its new start, and one occurrence moves alone', async () => {
  const { calendarService, modalService } = Orvia.services
  // A Friday.
  const start_datetime = '2027-01-08T10:00:00'
  vi.spyOn(calendarService, 'getEventDetailsChoices').mockResolvedValue({
    weekday_choices: weekdays, frequency_choices: [{ id: 2, display_text: 'Weekly' }], status_choices: [], alert_choices: [],
    update_option_fields_mapping: { current_not_allowed_fields: ['repeat_days'] },
  } as never)
  vi.spyOn(calendarService, 'getRecurringEvent').mockReset().mockResolvedValue({
    id: 6, start_datetime, end_datetime: '2027-01-08T11:00:00', is_creator: true, editable: true, interval: 1, frequency: 2, repeat_days: [5],
  } as never)
  const update = vi.spyOn(calendarService, 'updateRecurringEvent').mockReset().mockResolvedValue({ id: 6 } as never)
  // January 9 is a Saturday, so the series moves to day 6, while a single occurrence is sent with
  // the old day 5.
  for (const [option, repeat_days] of [['current', [5]], ['following', [6]]]) {
    screen.stop()
    screen = effectScope()
    const vm = screen.run(() => CalendarEventAddEditCtrl(Orvia.services, { params: { event_id: '6', recurring: true, event_datetime: start_datetime } }))!
    await flushPromises()
    vm.moveStart(moment('2027-01-09'))
    const ask = vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve(option) } as never)
    const saved = vm.save()
    screen.stop()
    await saved
    // The mocked mapping forbids `repeat_days` for one occurrence. "current" is still offered,
    // because `save` passes `scopesOf` the old days.
    expect(ask.mock.lastCall![0].resolve).toEqual({ options: ['current', 'following', 'all'] })
    expect(update).toHaveBeenLastCalledWith(6, expect.objectContaining({ start_date: '2027-01-09', repeat_days }))
  }
})

test('an event that was made a series elsewhere stays one', async () => {
  const { calendarService } = Orvia.services
  const event = { id: 5, start_datetime: '2027-01-08T10:00:00', end_datetime: '2027-01-08T11:00:00', is_creator: true, editable: true, frequency: 0 }
  // The form loads the single event once; each later request finds it with a frequency, as if it
  // had been changed meanwhile.
  vi.spyOn(calendarService, 'getSingleEvent').mockReset().mockResolvedValueOnce(event as never).mockResolvedValue({ ...event, frequency: 1 } as never)
  const update = vi.spyOn(calendarService, 'updateSingleEvent').mockReset().mockRejectedValue(new ApiError(500, { data: {}, config: {} } as never))
  screen.stop()
  screen = effectScope()
  const vm = screen.run(() => CalendarEventAddEditCtrl(Orvia.services, { params: { event_id: '5' } }))!
  await flushPromises()
  vm.fields!.notes = 'Bring water'
  await vm.save()
  // `frequency` comes from the newest event and `notes` from the form. The request is still the
  // one for single events, as the form was opened for one.
  expect(update).toHaveBeenCalledWith(5, expect.objectContaining({ frequency: 1, is_recurring: true, notes: 'Bring water' }))
})
