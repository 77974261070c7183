import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'

export interface CalendarDay { date: moment.Moment, key: string, isOutside: boolean }
export interface CalendarMonth { first: moment.Moment, key: string, days: CalendarDay[] }

const { ISO_DATE_FORMAT } = OV_CONSTANTS
const WEEK = 7

/** Whole weeks from Sunday on. A month that begins on a Sunday shows the week before it, too. */
export function monthOf(date: moment.MomentInput): CalendarMonth {
  const first = moment(date).startOf('month')
  const before = first.isoWeekday()
  const weeks = Math.ceil((before + first.daysInMonth()) / WEEK)
  return {
    first, key: first.format(ISO_DATE_FORMAT),
    days: Array.from({ length: weeks * WEEK }, (_, at) => {
      const day = first.clone().add(at - before, 'days')
      return { date: day, key: day.format(ISO_DATE_FORMAT), isOutside: !day.isSame(first, 'month') }
    }),
  }
}
