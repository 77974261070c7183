import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'

/** Of somebody who isn't registered the platform may know no more than what an invitation says. */
export const namesOf = ({ first_name, invitee_first_name, invitee_last_name, last_name }: KinfoldInviteDraft) =>
  ({ invitee_first_name: first_name || invitee_first_name, invitee_last_name: last_name || invitee_last_name })
