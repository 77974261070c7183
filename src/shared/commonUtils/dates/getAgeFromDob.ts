import type { MomentInput } from 'moment'
import moment from '@/core/texts/moment'

export const getAgeFromDob = (dateOfBirth: MomentInput): number => moment().diff(dateOfBirth, 'years')
