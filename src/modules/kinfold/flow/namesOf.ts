import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'

/** People who aren't registered may have only the names of their invitation. */
export const namesOf = ({ first_name, invitee_first_name, invitee_last_name, last_name }: KinfoldInviteDraft) =>
  ({ invitee_first_name: first_name || invitee_first_name, invitee_last_name: last_name || invitee_last_name })
