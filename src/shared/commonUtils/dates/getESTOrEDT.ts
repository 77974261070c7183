/*
 * Picks the abbreviation for the members' default time zone by whether daylight time holds there
 * at the given moment.
 */
import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'

export function getESTOrEDT(date: MomentInput): string {
  const { MEMBER_DEFAULT_TIMEZONE, MEMBER_DEFAULT_TIMEZONE_DAYLIGHT_ABBR, MEMBER_DEFAULT_TIMEZONE_STANDARD_ABBR } = OV_CONSTANTS
  // Input without an offset is read as UTC before the change of zone.
  return moment.utc(date).tz(MEMBER_DEFAULT_TIMEZONE).isDST()
    ? MEMBER_DEFAULT_TIMEZONE_DAYLIGHT_ABBR : MEMBER_DEFAULT_TIMEZONE_STANDARD_ABBR
}
