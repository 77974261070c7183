import { OV_CONSTANTS } from '@/core/constants'
import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'
import { birthOf, isMinor } from '../flow/birth'

/** `undefined` if the record doesn't say. Only adults have an e-mail address in it. */
export function isAdultPerson(person: KinfoldInviteDraft): boolean | undefined {
  const { age, email, invitee_email, is_adult } = person
  if (is_adult !== undefined && is_adult !== null) return is_adult
  if (age) return age >= OV_CONSTANTS.ADULT_AGE
  if (birthOf(person)) return !isMinor(person)
  return invitee_email || email ? true : undefined
}
