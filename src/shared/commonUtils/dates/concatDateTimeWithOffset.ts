import type { Moment, MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'

/** The day of one value at the time of the other, read with that time's offset from UTC. */
export const concatDateTimeWithOffset = (date: MomentInput, time: MomentInput): Moment =>
  moment(`${moment(date).format(OV_CONSTANTS.ISO_DATE_FORMAT)}T${moment(time).format('HH:mm:ssZ')}`)
