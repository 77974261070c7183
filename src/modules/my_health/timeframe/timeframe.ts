import type { MomentInput } from 'moment'
import { Orvia } from '@/core/orvia'
import { endOfDay, fromUTC, toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { getDateConfig } from '@/shared/commonUtils/dates/getDateConfig'

/** Date picker options from the member's birth until today. */
export function memberDates() {
  const born = Orvia.services.appStorage.get<UserInfo>('user_info')?.date_of_birth
  return getDateConfig({ ...born && { minDate: born }, maxDate: moment() })
}

/** The days that a list is limited to, both included. */
export interface Timeframe { startDate?: MomentInput, endDate?: MomentInput }

const limits = ({ endDate, startDate }: Timeframe) => [toDay(startDate)?.startOf('day'), endOfDay(endDate)] as const

export function endsBeforeStart(timeframe: Timeframe): boolean {
  const [start, end] = limits(timeframe)
  return !!start && !!end && end.isBefore(start)
}

/** Whether the timeframe's days are in order, and none is in the future. */
export const isPossible = (timeframe: Timeframe): boolean =>
  !endsBeforeStart(timeframe) && !limits(timeframe).some((day) => day?.isAfter(moment().endOf('day')))

/** Whether a record's day, in local time, lies within the timeframe. */
export function isWithin(date: string, timeframe: Timeframe): boolean {
  const [start, end] = limits(timeframe)
  const day = fromUTC(date)
  return (!start || !!day?.isSameOrAfter(start)) && (!end || !!day?.isSameOrBefore(end))
}
