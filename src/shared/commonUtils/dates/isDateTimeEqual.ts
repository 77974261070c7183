import type { MomentInput, unitOfTime } from 'moment'
import moment from '@/core/texts/moment'

/** The same instant, or the same day, month and so on. */
export const isDateTimeEqual = (a: MomentInput, b: MomentInput, unit?: unitOfTime.StartOf): boolean =>
  moment(a).isSame(b, unit)
