import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'

type Born = Pick<KinfoldMember, 'date_of_birth' | 'invitee_date_of_birth'>

/** Records have it in one of two places, and nothing in the other. */
export const birthOf = ({ date_of_birth, invitee_date_of_birth }: Born) => invitee_date_of_birth || date_of_birth || undefined

/** On the birthday itself somebody is of age already, whatever the hour. */
export const isYounger = (born: string, age: number) => moment(born).isAfter(moment().subtract(age, 'years'), 'day')

export function isMinor(member: Born) {
  const born = birthOf(member)
  return !!born && isYounger(born, OV_CONSTANTS.ADULT_AGE)
}
