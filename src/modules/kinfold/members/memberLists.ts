/*
 * Loads the member's family and friends as two reactive lists that can be loaded one by one or
 * together. A load asks for the members and the age of consent at the same time, then adds a flag
 * and the need for attestation to each member. If the members can't be read, the error goes to the
 * handler that the caller gave, which throws it again after any step of its own. An event about
 * changed Kinfold data loads both lists anew.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { whileHere } from '@/core/whileHere'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'
import { checkAttestationRequired, memberFlag } from './memberFlag'

const { ADULT_AGE, KINFOLD_RELATION_TYPES, settings: { FORBIDDEN_CODE } } = OV_CONSTANTS
export type ListedMember = KinfoldMember & { flag: ReturnType<typeof memberFlag>, needsAttestation: boolean }

/** Leads to the dashboard if the member may not see Kinfold any more. */
export function leaveIfClosed(error: ApiError): never {
  if (error.status === FORBIDDEN_CODE) void leaveFor('dashboard', {}, { replace: true })
  throw error
}

/** Throws if the request failed, unlike `getKinfoldMembers`. */
export async function readMembers(kind: object): Promise<KinfoldMember[]> {
  const members = await Orvia.services.kinfoldService.getKinfoldMembers(kind)
  // A failed request arrives as a value that isn't an array. Its fields are copied onto the error,
  // so that `leaveIfClosed` finds the `status` there.
  if (Array.isArray(members)) return members
  throw Object.assign(new Error('The members did not arrive.'), members)
}

/** The member's family and friends. The Kinfold page passes `leaveIfClosed` as `failed`. */
export function memberLists(failed = (error: ApiError): never => { throw error }) {
  const { kinfoldService } = Orvia.services
  const here = whileHere()

  const ask = (query: object) => async (): Promise<ListedMember[]> => {
    // Without an answer about the age, `ADULT_AGE` takes its place and the members still show.
    const [members, ageOfConsent = ADULT_AGE] = await here(Promise.all([
      readMembers(query), kinfoldService.getAgeOfConsent().catch(() => undefined)])).catch(failed)
    return members.map((member) => ({
      ...member, flag: memberFlag(member), needsAttestation: checkAttestationRequired(member, ageOfConsent),
    }))
  }

  const lists = reactive({
    family: loading(ask(KINFOLD_RELATION_TYPES.FAMILY)),
    friends: loading(ask(KINFOLD_RELATION_TYPES.FRIENDS)),
    load: () => Promise.all([lists.family.load(), lists.friends.load()]),
    reload() {
      // Has to come before `load`, so that the new requests don't start while the old promises are
      // still kept.
      kinfoldService.clearKinfoldPromises()
      return lists.load()
    },
  })
  // A dialog over the page may have changed a member.
  Orvia.listen('updateKinfoldSwitchData', () => void lists.load())
  return lists
}
export type MemberLists = ReturnType<typeof memberLists>
