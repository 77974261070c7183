import type { Moment, MomentInput } from 'moment'
import moment from './moment'

/**
 * Reads a date of the platform. Without a time it is a day in the member's own calendar, wherever they are; with one it
 * is an instant. Nothing for what is no date.
 */
export function toDay(date: MomentInput): Moment | undefined {
  if (date === undefined || date === null || date === '') return undefined
  const day = typeof date === 'string' ? moment(date, moment.ISO_8601) : moment(date)
  return day.isValid() ? day : undefined
}

/** The last moment of a day, for questions "until": the day itself is part of the answer. */
export const endOfDay = (date: MomentInput): Moment | undefined => toDay(date)?.endOf('day')
