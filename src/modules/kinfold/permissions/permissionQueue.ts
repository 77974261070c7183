import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { lookFirst, overNewest } from '@/core/sending/overNewest'
import { isLost } from '@/core/sending/sending'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { sameSession } from '@/core/storage/sameSession'
import type { KinfoldInviteDraft, KinfoldSectionChoice } from '@/shared/records/kinfoldMember'
import { followParts, spelledOut, validatedPermissions } from './grants'

export interface KinfoldPermissionUpdate { permissions: Record<string, number>, sensitive_data_access: number }
/** Whose rights change: an established member, or somebody who has been invited, maybe with an account already. */
export type PermissionTarget = { kinfoldId: number } | { inviteId: number, kinfoldId?: number }
/** What the rights are changed from: those that the page has shown, and those that it has sent since. */
export interface RightsBefore { sections: KinfoldSectionChoice[], rights: KinfoldPermissionUpdate[] }

interface Waiting {
  target: PermissionTarget
  update: KinfoldPermissionUpdate
  before: RightsBefore
  timer: ReturnType<typeof setTimeout>
  isStillHere: () => boolean
  /** Tells who asked what is saved by then. */
  follow: (request: Promise<KinfoldPermissionUpdate | undefined>) => void
}

/** At most one for each person, so that nobody gets what was meant for another. */
const waiting = new Map<string, Waiting>()
/** On their way. The next one for the same person waits, or the older rights could win. */
const sent = new Map<string, Promise<unknown>>()
const keyOf = (target: PermissionTarget) => 'inviteId' in target ? `invitation ${target.inviteId}` : `member ${target.kinfoldId}`

/** A member's record may have other rights than their invitation. */
export const rightsIn = (
  { invite_permissions, permissions, sensitive_data_access }: KinfoldInviteDraft, isInvitation: boolean,
): KinfoldPermissionUpdate => ({
  permissions: (isInvitation ? invite_permissions : permissions ?? invite_permissions) ?? {},
  sensitive_data_access: sensitive_data_access ?? OV_CONSTANTS.NO_PERMISSION_ID,
})
/** What the platform has, in the record that members see. */
async function rightsOf(target: PermissionTarget): Promise<KinfoldPermissionUpdate> {
  const { kinfoldService } = Orvia.services
  return 'inviteId' in target && !target.kinfoldId ? rightsIn(await kinfoldService.kinfoldInviteProfile(target.inviteId), true)
    : rightsIn(await kinfoldService.getKinfoldMemberProfile(target.kinfoldId!), false)
}

/** A section that was given or taken away elsewhere meanwhile stays so. */
async function withNewest(update: KinfoldPermissionUpdate, { rights, sections }: RightsBefore, newest: KinfoldPermissionUpdate) {
  const each = ({ permissions, ...more }: KinfoldPermissionUpdate) => ({ ...more, permissions: spelledOut(permissions, sections) })
  const { permissions, sensitive_data_access } = await overNewest(rights.map(each), each(update), async () => each(newest))
  followParts(permissions, sections)
  return { permissions: validatedPermissions(permissions), sensitive_data_access }
}

async function send(target: PermissionTarget, update: KinfoldPermissionUpdate): Promise<void> {
  const { kinfoldService } = Orvia.services
  const attempt = () => 'inviteId' in target
    ? kinfoldService.updateKinfoldInvite(update, target.inviteId) : kinfoldService.updatePermissions(update, target.kinfoldId)
  try {
    // Whether it has worked nobody knows after a lost answer, and a second time changes nothing more.
    await attempt().catch((error: ApiError) => isLost(error) ? attempt() : Promise.reject(error))
  } catch (error) {
    // Members must not read that somebody lacks access who has it by now.
    const isSaved = () => rightsOf(target).then((rights) => JSON.stringify(rights) === JSON.stringify(update), () => false)
    if (isLost(error as ApiError) && await isSaved()) return
    throw error
  }
}

/**
 * Saves rights a moment after the first change. Changes in between go along, and the first one hears what has been saved.
 * Nothing, when a newer change says how it ends.
 */
export async function updatePermissionsQueue(
  target: PermissionTarget, update: KinfoldPermissionUpdate, before: RightsBefore,
): Promise<KinfoldPermissionUpdate | undefined> {
  const key = keyOf(target)
  const known = waiting.get(key)
  if (known) {
    Object.assign(known, { update, before })
    return
  }
  return new Promise((follow) => {
    const timer = setTimeout(
      () => { sendPermissionUpdate(target).catch(() => {}) }, OV_CONSTANTS.numericConstants.KINFOLD_PERMISSIONS_DEBOUNCE)
    waiting.set(key, { target, update, before, timer, isStillHere: sameSession(), follow })
  })
}

/** What waits for this person isn't sent any more. Answers whether there was any of it. */
export function takeBackPermissionUpdate(target: PermissionTarget): boolean {
  const next = waiting.get(keyOf(target))
  clearTimeout(next?.timer)
  next?.follow(Promise.resolve(undefined))
  return waiting.delete(keyOf(target))
}

/** Until its look has ended a change still waits: newer ones go along, and it can be taken back. */
async function carryOut(target: PermissionTarget, isLastChance: boolean) {
  const key = keyOf(target)
  const look = isLastChance ? undefined : lookFirst(() => rightsOf(target))
  // A page that goes, or a session that ends, waits for nothing. Where the page cuts the look off, it hides right after.
  if (look) await look.catch(() => new Promise((later) => { setTimeout(later) }))
  const next = waiting.get(key)
  waiting.delete(key)
  clearTimeout(next?.timer)
  // In another session the same number is somebody else.
  if (!next?.isStillHere()) return
  async function save({ before, update }: Waiting) {
    const rights = look ? await withNewest(update, before, await look) : update
    before.rights.push(update)
    await send(target, rights)
    return rights
  }
  const request = save(next)
  // The next one brings all rights along, these too.
  next.follow(request.catch((error) => waiting.has(key) ? undefined : Promise.reject(error)))
  await request
}

/** What waits for this person goes out now. Done once it is saved. */
export async function sendPermissionUpdate(target: PermissionTarget, isLastChance = false): Promise<void> {
  const key = keyOf(target)
  const before = isLastChance ? undefined : sent.get(key)
  if (before) await before.catch(() => {})
  const next = waiting.get(key)
  if (next && (isLastChance || !sent.has(key))) {
    // Whoever sends it on may know the invitation alone, and not whose account it is.
    const request = carryOut(next.target, isLastChance)
    sent.set(key, request)
    const leave = () => { if (sent.get(key) === request) sent.delete(key) }
    request.then(leave, leave)
  }
  // Whoever goes on from these rights has to know that they weren't saved. The next ones bring them along.
  await (sent.get(key) ?? before)
}

/** Before the session ends or goes on as somebody else, and before the page may go. */
function sendAll() {
  for (const { target } of [...waiting.values()]) sendPermissionUpdate(target, true).catch(() => {})
}
forgetWithMember({
  forget() {
    sendAll()
    // Nobody hears their answers any more.
    sent.clear()
  },
})
document.addEventListener('visibilitychange', () => { if (document.hidden) sendAll() })
