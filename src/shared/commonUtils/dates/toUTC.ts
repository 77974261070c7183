import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'

/** Formats the date, or now, in UTC; undefined for an invalid date. */
export function toUTC(date?: MomentInput, pattern?: string | null): string | undefined {
  const utc = moment(date).utc()
  return utc.isValid() ? utc.format(pattern || OV_CONSTANTS.formats.defaultDate) : undefined
}
