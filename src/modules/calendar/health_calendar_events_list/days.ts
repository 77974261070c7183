/*
 * Turns the platform's events, grouped by date, into sorted rows for the day list, and words their
 * dates and times. `readDays` fills in missing times, which the sorting and `timesOf` then rely
 * on. `withFreeDays` takes those rows in order of date and puts one entry into each gap between
 * them.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { recordsOf } from '@/core/rest/recordsOf'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { CalendarDays, CalendarListEvent } from '../calendarRecords'

export interface EventDay { date: string, events: CalendarListEvent[] }
/** Days without events fold into one entry. */
export type DayEntry = EventDay | { date: string, until: string, events?: undefined }

const { CALENDAR_EVENT_TIME_FORMAT, dateFormats, ISO_DATE_FORMAT } = OV_CONSTANTS
const START = '00:00:00'
const END = '23:59:59'

/** "Tues, January 5, 2027". */
export const dayHeading = (date: moment.MomentInput) =>
  toDay(date)?.format(translate(dateFormats[11]!)).replace(/^Tue\b/, 'Tues').replace(/^Thu\b/, 'Thurs')

/** An event without times takes all day. */
const withTimes = (event: CalendarListEvent): CalendarListEvent =>
  ({ ...event, start_time: event.start_time ?? START, end_time: event.end_time ?? END })
/**
 * Missing events give an empty list, and dates without events are left out. Times and ISO dates
 * sort correctly as text because their parts have a fixed width and the largest unit comes first.
 */
export const readDays = (events: CalendarDays['events']): EventDay[] =>
  Object.entries(events ?? {}).map(([date, list]) => ({
    date: toDay(date)!.format(ISO_DATE_FORMAT), events: recordsOf(list).map(withTimes).sort((a, b) => a.start_time.localeCompare(b.start_time)),
  })).filter(({ events: ofDay }) => ofDay.length).sort((a, b) => a.date.localeCompare(b.date))

export function withFreeDays(days: EventDay[]): DayEntry[] {
  return days.flatMap((day, at): DayEntry[] => {
    const before = days[at - 1]
    const free = before && moment(before.date).add(1, 'day').format(ISO_DATE_FORMAT)
    // Nothing goes before the first day or between neighbours. January 5 and January 9 get an
    // entry from January 6 until January 8. A single free day has the same `date` and `until`.
    if (!free || free >= day.date) return [day]
    return [{ date: free, until: moment(day.date).subtract(1, 'day').format(ISO_DATE_FORMAT) }, day]
  })
}

/** One or two lines: "9:00am" and "10:00am", or "All Day". */
export function timesOf({ end_time, start_time }: Pick<CalendarListEvent, 'start_time' | 'end_time'>): string[] {
  const [isFromStart, isToEnd] = [start_time === START, end_time === END]
  if (isFromStart && isToEnd) return [translate('All Day')]
  // Read as UTC, since local time lacks an hour on the day when clocks go forward.
  const shown = (time: string) => moment.utc(time, CALENDAR_EVENT_TIME_FORMAT).format('h:mma')
  // An event that lasts to 23:59:59 is shown as ending at 12:00am, not at 11:59pm.
  return isFromStart ? ['12:00am', shown(end_time)] : isToEnd ? [shown(start_time), '12:00am'] : [shown(start_time), shown(end_time)]
}
