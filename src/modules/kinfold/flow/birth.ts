import { OV_CONSTANTS } from '@/core/constants'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'

type Born = Pick<KinfoldMember, 'date_of_birth' | 'invitee_date_of_birth'>

/** Returns the date of birth, which may be in either field, without a time. */
export function birthOf({ date_of_birth, invitee_date_of_birth }: Born) {
  const born = invitee_date_of_birth || date_of_birth || undefined
  return toDay(born)?.format(OV_CONSTANTS.ISO_DATE_FORMAT) ?? born
}

/** On the birthday itself somebody is of age already, whatever the hour. */
export const isYounger = (born: string, age: number) => moment(born).isAfter(moment().subtract(age, 'years'), 'day')

export function isMinor(member: Born) {
  const born = birthOf(member)
  return !!born && isYounger(born, OV_CONSTANTS.ADULT_AGE)
}
