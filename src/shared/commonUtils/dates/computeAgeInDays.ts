/*
 * Counts whole days from the date to now, negative for a future date.
 */
import type { MomentInput } from 'moment'
import moment from '@/core/texts/moment'

export const computeAgeInDays = (date: MomentInput): number => moment().diff(date, 'days')
