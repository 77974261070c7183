/*
 * Tells whether the date lies before now; a missing date gives false.
 */
import type { MomentInput } from 'moment'
import moment from '@/core/texts/moment'

export const isPastDate = (date?: MomentInput): boolean => !!date && moment(date).isBefore()
