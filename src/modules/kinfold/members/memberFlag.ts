import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'
import { isMinor } from '../flow/birth'

const { ADULT_AGE, KINFOLD_CHILDREN_RELATION, KINFOLD_INVITE_STATUS: STATUS } = OV_CONSTANTS
const CHILDREN = ['son', 'daughter', 'child', 'step son', 'step daughter', 'foster child', 'other']

interface Flag { text: string, color?: 'good' | 'caution' }

/** The chip on a member's row, such as "Invite Sent". */
export function memberFlag(member: KinfoldMember): Flag | undefined {
  if (member.proxy_requested) return { text: translate('Request Pending'), color: 'caution' }
  switch (member.status) {
    case STATUS.PENDING: return { text: translate('Invite Sent'), color: 'good' }
    case STATUS.EXPIRED: return { text: translate('Invite Expired') }
    case STATUS.SUGGESTION: return { text: translate('Suggested for you'), color: 'caution' }
    case STATUS.PENDING_TRANSFER: return member.relation_category === KINFOLD_CHILDREN_RELATION && isMinor(member)
      ? { text: translate('Pending Transfer') } : undefined
  }
}

export const isChildrenTypeRelation = ({ relationship, subscriber_relation_raw }: Partial<KinfoldMember>) =>
  CHILDREN.includes((subscriber_relation_raw || relationship || '').toLowerCase())

/** Whether a parent has to sign before this child can be invited. */
export const checkAttestationRequired = (member: KinfoldMember, ageOfConsent: number) => {
  const { age, is_invited, is_registered, kinfold_id, parent_attestation_exists } = member
  return !kinfold_id && !is_invited && !parent_attestation_exists && !is_registered
    && Number(age) >= ageOfConsent && Number(age) < ADULT_AGE && isChildrenTypeRelation(member)
}
