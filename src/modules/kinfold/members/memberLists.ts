import { onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { KinfoldMember } from '../kinfoldMember'
import { checkAttestationRequired, memberFlag } from './memberFlag'

const { ADULT_AGE, KINFOLD_RELATION_TYPES, settings: { FORBIDDEN_CODE } } = OV_CONSTANTS
export type ListedMember = KinfoldMember & { flag: ReturnType<typeof memberFlag>, needsAttestation: boolean }

/** The member's family and friends. */
export function memberLists() {
  const { commonUtils, kinfoldService } = Orvia.services
  let isGone = false
  onScopeDispose(() => { isGone = true })

  const ask = (query: object) => async (): Promise<ListedMember[]> => {
    const [members, ageOfConsent = ADULT_AGE] = await Promise.all([
      kinfoldService.getKinfoldMembers(query), kinfoldService.getAgeOfConsent().catch(() => undefined)])
    if (Array.isArray(members)) {
      return members.map((member) => ({
        ...member, flag: memberFlag(member), needsAttestation: checkAttestationRequired(member, ageOfConsent),
      }))
    }
    if ((members as ApiError).status === FORBIDDEN_CODE && !isGone) void commonUtils.goToState('dashboard')
    throw Object.assign(new Error('The members did not arrive.'), members)
  }

  const lists = reactive({
    family: loading(ask(KINFOLD_RELATION_TYPES.FAMILY)),
    friends: loading(ask(KINFOLD_RELATION_TYPES.FRIENDS)),
    reload() {
      kinfoldService.clearKinfoldPromises()
      return Promise.all([lists.family.load(), lists.friends.load()])
    },
  })
  return lists
}
export type MemberLists = ReturnType<typeof memberLists>
