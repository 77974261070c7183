import type { KinfoldInviteDraft, KinfoldRelationshipChoice } from '@/shared/records/kinfoldMember'

/** A relation comes as a record if it was chosen in the form, else as an id or display text. */
export const relationKey = ({ relationship, relationship_raw, subscriber_relation_raw }: KinfoldInviteDraft) =>
  relationship && typeof relationship === 'object' ? relationship.id : relationship_raw || relationship || subscriber_relation_raw || ''

export function findRelation(member: KinfoldInviteDraft, choices: KinfoldRelationshipChoice[]) {
  const key = relationKey(member).toLowerCase()
  return choices.find(({ display_text, id }) => [id, display_text].some((text) => text.toLowerCase() === key))
}
