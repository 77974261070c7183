import type { Moment, MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'

/** The day of one value at the time of the other. */
export const concatDateTime = (date: MomentInput, time: MomentInput): Moment =>
  moment(`${moment(date).format(OV_CONSTANTS.ISO_DATE_FORMAT)}T${moment(time).format(OV_CONSTANTS.TIME_FORMAT)}`)
