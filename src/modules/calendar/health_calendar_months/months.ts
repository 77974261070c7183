/*
 * Lays out one month as a grid of whole weeks for the calendar. The days around the month fill up
 * its first and last week, and event dates are matched to the days by their ISO text.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'

export interface CalendarDay { date: moment.Moment, key: string, isOutside: boolean, hasEvents: boolean }
export interface CalendarMonth { first: moment.Moment, key: string, days: CalendarDay[] }

const { ISO_DATE_FORMAT } = OV_CONSTANTS
const WEEK = 7

/** Whole weeks from Sunday on. A month that begins on a Sunday shows the week before it, too. */
export function monthOf(date: moment.MomentInput, withEvents: string[] = []): CalendarMonth {
  const first = moment(date).startOf('month')
  // Monday gives 1 and Sunday 7, which is the number of days shown before the first. February 2026
  // begins on a Sunday: 7 + 28 days make 5 weeks.
  const before = first.isoWeekday()
  const weeks = Math.ceil((before + first.daysInMonth()) / WEEK)
  const marked = new Set(withEvents.map((one) => toDay(one)?.format(ISO_DATE_FORMAT)))
  return {
    first, key: first.format(ISO_DATE_FORMAT),
    days: Array.from({ length: weeks * WEEK }, (_, at) => {
      const day = first.clone().add(at - before, 'days')
      const key = day.format(ISO_DATE_FORMAT)
      const isOutside = !day.isSame(first, 'month')
      // Days of neighbouring months stay unmarked, even if they have events.
      return { date: day, key, isOutside, hasEvents: !isOutside && marked.has(key) }
    }),
  }
}
