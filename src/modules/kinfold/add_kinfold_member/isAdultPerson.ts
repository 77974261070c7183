import { OV_CONSTANTS } from '@/core/constants'
import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'
import { isMinor } from '../flow/openMember'

/** As far as the record tells; only adults have an e-mail address that we know of. */
export function isAdultPerson(person: KinfoldInviteDraft): boolean | undefined {
  const { age, date_of_birth, email, invitee_date_of_birth, invitee_email, is_adult } = person
  if (is_adult !== undefined && is_adult !== null) return is_adult
  if (age) return age >= OV_CONSTANTS.ADULT_AGE
  if (invitee_date_of_birth || date_of_birth) return !isMinor(person)
  return invitee_email || email ? true : undefined
}
