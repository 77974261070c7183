/*
 * Counts full years up to now, from the raw value if toDay gives null or undefined.
 */
import type { MomentInput } from 'moment'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'

export const getAgeFromDob = (dateOfBirth: MomentInput): number => moment().diff(toDay(dateOfBirth) ?? dateOfBirth, 'years')
