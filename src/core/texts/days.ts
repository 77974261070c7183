import type { Moment, MomentInput } from 'moment'
import moment from './moment'
import { translate } from './texts'

/** The platform sends some days as midnight in UTC. They mean that day in every time zone, without an hour. */
const FIRST_MOMENT = /[T ]00:00(:00(\.0+)?)?(Z|\+00:?00)?$/

/** Reads a date of the platform. Without a time it is a day in any time zone, with one it is an instant. Undefined if it is no date. */
export function toDay(date: MomentInput): Moment | undefined {
  if (date === undefined || date === null || date === '') return undefined
  const day = typeof date === 'string' ? moment(date.replace(FIRST_MOMENT, ''), moment.ISO_8601) : moment(date)
  return day.isValid() ? day : undefined
}

/**
 * The local day of a platform's time, which is in UTC even without a "Z". Midnight in UTC counts
 * as a day without an hour. It may be a real time, though: to show the hour, take `toLocalTime`.
 */
export const fromUTC = (date: MomentInput): Moment | undefined =>
  toDay(typeof date === 'string' && !FIRST_MOMENT.test(date) ? date.replace(/[T ][\d:.]+$/, '$&Z') : date)

/** A day to read: "05/06/2026" or, as that is 5 June in Spanish, "6 de mayo de 2026". Fields and requests have formats of their own. */
export const shownDay = (date: MomentInput): string | undefined => toDay(date)?.format(translate('MM/DD/YYYY'))

/** The last moment of a day, so that "until" a day includes the day itself. */
export const endOfDay = (date: MomentInput): Moment | undefined => toDay(date)?.endOf('day')
