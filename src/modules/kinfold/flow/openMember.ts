import { OV_CONSTANTS } from '@/core/constants'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import moment from '@/core/texts/moment'
import type { KinfoldInviteDraft, KinfoldMember } from '@/shared/records/kinfoldMember'
import { birthOf, isMinor, isYounger } from './birth'
import { showAboveAgeOfConsentChildManageModal } from './childDialogs'
import { setKinfoldInviteData } from './inviteDraft'
import { namesOf } from './namesOf'

const { ADULT_AGE, KINFOLD_CHILDREN_RELATION, KINFOLD_INVITE_STATUS } = OV_CONSTANTS
const { ATTESTATION_SIGNED, PENDING, PENDING_TRANSFER } = KINFOLD_INVITE_STATUS

/** What a member's card opens. `child` is the dialog about a child's account; `form` asks for missing details. */
export function roadOf(member: Partial<KinfoldMember>, ageOfConsent: number): 'child' | 'profile' | 'permissions' | 'form' {
  const { email, invitee_email, kinfold_id, relation_category, relationship, status, username } = member
  const isWaiting = status === PENDING_TRANSFER || status === ATTESTATION_SIGNED || (status === PENDING && !username)
  if (isWaiting && relation_category === KINFOLD_CHILDREN_RELATION && isMinor(member)) return 'child'
  if (kinfold_id) return 'profile'
  const born = birthOf(member)
  const isKnown = (email || invitee_email) && (member.subscriber_relation_raw || relationship)
  return isKnown && born && !isYounger(born, ageOfConsent) ? 'permissions' : 'form'
}

const ageOf = (member: Partial<KinfoldMember>) => member.age || moment().diff(birthOf(member), 'years') || null

/** The draft for the next page: what is known of the member. */
export function draftOf(member: Partial<KinfoldMember>): KinfoldInviteDraft {
  const { invite_id, is_removable, kinfold_id, status, subscriber_relation, subscriber_relation_raw, username } = member
  const age = ageOf(member)
  return {
    kinfold_id, invite_id, username, status, is_removable,
    ...namesOf(member),
    invitee_email: member.email || member.invitee_email, invitee_profile_photo: member.profile_photo || member.invitee_profile_photo,
    invitee_date_of_birth: birthOf(member), is_adult: age ? age >= ADULT_AGE : undefined,
    ...subscriber_relation || subscriber_relation_raw
      ? { relationship: subscriber_relation, relationship_raw: subscriber_relation_raw }
      : { relationship: member.relationship, relationship_raw: member.relationship_raw },
  }
}

/** Opens what a member's card leads to. */
export async function kinfoldProfileRedirect(member: Partial<KinfoldMember>) {
  const { kinfoldService } = Orvia.services
  const { name } = router.globals.current
  const { invite_id: inviteId, kinfold_id: kinfoldID } = member
  const draft = draftOf(member)
  const ageOfConsent = await kinfoldService.getAgeOfConsent().catch(() => undefined)
  if (router.globals.current.name !== name) return
  const road = roadOf(member, ageOfConsent ?? ADULT_AGE)
  // The dialog doesn't store the draft: the page below may be adding somebody, whose draft "Back" needs.
  if (road === 'child') return showAboveAgeOfConsentChildManageModal(member, draft)
  setKinfoldInviteData(draft)
  switch (road) {
    case 'profile': return void openPage('kinfold_profile', { kinfoldID })
    case 'permissions': return void openPage('kinfold_permission', { inviteId, age: ageOf(member), draft })
    case 'form': return void openPage('add_kinfold_member', { inviteId }, { waits: true, wayBack: { isOfCard: true } })
  }
}
