import type { Moment, MomentInput } from 'moment'
import moment from './moment'

/** A day may come as its first moment in UTC. No hour is meant, and it is that day wherever the member is. */
const FIRST_MOMENT = /[T ]00:00(:00(\.0+)?)?(Z|\+00:?00)?$/

/**
 * Reads a date of the platform. Without a time it is a day in the member's own calendar, wherever they are; with one it
 * is an instant. Nothing for what is no date.
 */
export function toDay(date: MomentInput): Moment | undefined {
  if (date === undefined || date === null || date === '') return undefined
  const day = typeof date === 'string' ? moment(date.replace(FIRST_MOMENT, ''), moment.ISO_8601) : moment(date)
  return day.isValid() ? day : undefined
}

/**
 * The day of a time of the platform, which is in UTC whether it says so or not. Where an hour shows, `toLocalTime` reads it: an
 * evening may begin at that first moment, too.
 */
export const fromUTC = (date: MomentInput): Moment | undefined =>
  toDay(typeof date === 'string' && !FIRST_MOMENT.test(date) ? date.replace(/[T ][\d:.]+$/, '$&Z') : date)

/** The last moment of a day, for questions "until": the day itself is part of the answer. */
export const endOfDay = (date: MomentInput): Moment | undefined => toDay(date)?.endOf('day')
