import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import type { KinfoldInviteDraft, KinfoldMember } from '@/shared/records/kinfoldMember'
import { readMembers } from '../members/memberLists'
import { namesOf } from './namesOf'

const { KINFOLD_INVITE_STATUS: { SUGGESTION }, KINFOLD_RELATION_TYPES: { FAMILY, FRIENDS } } = OV_CONSTANTS

/** After a lost answer: checks whether the person was added or invited after all, by their new status in the family or friends list. */
export function findAdded(
  {
    invitee_date_of_birth, invitee_email, invitee_first_name, related_member_username: username, status: before = SUGGESTION,
  }: KinfoldInviteDraft,
  hasChanged = ({ status }: KinfoldMember) => status !== before,
) {
  const { find, isRead } = additions(async () => (await Promise.all([readMembers(FAMILY), readMembers(FRIENDS)])).flat())
  const hasAddress = ({ email, invitee_email: other }: KinfoldMember) => [email, other].some((one) => isAlike(one, invitee_email))
  // Young children have no e-mail address, so name and date of birth decide.
  const isThem = (member: KinfoldMember) => username ? member.username === username : invitee_email ? hasAddress(member)
    : isAlike(namesOf(member).invitee_first_name, invitee_first_name)
      && [member.date_of_birth, member.invitee_date_of_birth].some((day) => isAlike(day, invitee_date_of_birth))
  return {
    isRead,
    find() {
      Orvia.services.kinfoldService.membersChanged()
      return find((members) => members.filter((member) => hasChanged(member) && isThem(member)),
        ({ invite_id, kinfold_id, status }) => `${invite_id} ${kinfold_id} ${status}`)
    },
  }
}
