import type { MomentInput, unitOfTime } from 'moment'
import moment from '@/core/texts/moment'

/** Whether both are the same instant, or lie in the same `unit`. */
export const isDateTimeEqual = (a: MomentInput, b: MomentInput, unit?: unitOfTime.StartOf): boolean =>
  moment(a).isSame(b, unit)
