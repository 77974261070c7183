import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { lookFirst, overNewest } from '@/core/sending/overNewest'
import { isLost, withSecondTry } from '@/core/sending/sending'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { sameSession } from '@/core/storage/sameSession'
import type { KinfoldInviteDraft, KinfoldSectionChoice } from '@/shared/records/kinfoldMember'
import { followParts, spelledOut, validatedPermissions } from './grants'

export interface KinfoldPermissionUpdate { permissions: Record<string, number>, sensitive_data_access: number }
/** Whose rights change: a member, or an invited person, who may have an account already. */
export type PermissionTarget = { kinfoldId: number } | { inviteId: number, kinfoldId?: number }
/** To find what the member has changed, an update is compared with the rights that the page showed and those sent since. */
export interface RightsBefore { sections: KinfoldSectionChoice[], rights: KinfoldPermissionUpdate[] }

interface Waiting {
  target: PermissionTarget
  update: KinfoldPermissionUpdate
  before: RightsBefore
  timer: ReturnType<typeof setTimeout>
  isStillHere: () => boolean
  /** Resolves the promise of `updatePermissionsQueue`. */
  follow: (request: Promise<KinfoldPermissionUpdate | undefined>) => void
}

/** Updates that aren't sent yet, at most one for each person. */
const waiting = new Map<string, Waiting>()
/** Requests under way. The next one for the same person waits. Otherwise the older rights could win. */
const sent = new Map<string, Promise<unknown>>()
const keyOf = (target: PermissionTarget) => 'inviteId' in target ? `invitation ${target.inviteId}` : `member ${target.kinfoldId}`

/** The rights in a person's record: those of the invitation, or the member's own, which may differ. */
export const rightsIn = (
  { invite_permissions, permissions, sensitive_data_access }: KinfoldInviteDraft, isInvitation: boolean,
): KinfoldPermissionUpdate => ({
  permissions: (isInvitation ? invite_permissions : permissions ?? invite_permissions) ?? {},
  sensitive_data_access: sensitive_data_access ?? OV_CONSTANTS.NO_PERMISSION_ID,
})
/** The saved rights, from the member's record if there is one. */
async function rightsOf(target: PermissionTarget): Promise<KinfoldPermissionUpdate> {
  const { kinfoldService } = Orvia.services
  return 'inviteId' in target && !target.kinfoldId ? rightsIn(await kinfoldService.kinfoldInviteProfile(target.inviteId), true)
    : rightsIn(await kinfoldService.getKinfoldMemberProfile(target.kinfoldId!), false)
}

/** Merges the update into the newest rights, so that changes made elsewhere stay. */
async function withNewest(update: KinfoldPermissionUpdate, { rights, sections }: RightsBefore, newest: KinfoldPermissionUpdate) {
  const each = ({ permissions, ...more }: KinfoldPermissionUpdate) => ({ ...more, permissions: spelledOut(permissions, sections) })
  const { permissions, sensitive_data_access } = await overNewest(rights.map(each), each(update), async () => each(newest))
  followParts(permissions, sections)
  return { permissions: validatedPermissions(permissions), sensitive_data_access }
}

async function send(target: PermissionTarget, update: KinfoldPermissionUpdate): Promise<void> {
  const { kinfoldService } = Orvia.services
  try {
    await withSecondTry<unknown>(() => 'inviteId' in target
      ? kinfoldService.updateKinfoldInvite(update, target.inviteId) : kinfoldService.updatePermissions(update, target.kinfoldId))
  } catch (error) {
    // If the second answer is lost, too, the saved rights show whether it worked.
    const isSaved = () => rightsOf(target).then((rights) => JSON.stringify(rights) === JSON.stringify(update), () => false)
    if (isLost(error as ApiError) && await isSaved()) return
    throw error
  }
}

/**
 * Saves rights after a short delay, so that quick changes go out as one request. The first
 * call resolves with the saved rights, or with `undefined` if they were taken back or failed
 * while a newer change waits. Calls during the delay resolve with `undefined` at once.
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

/** Cancels the waiting update for this person. Returns whether there was one. */
export function takeBackPermissionUpdate(target: PermissionTarget): boolean {
  const next = waiting.get(keyOf(target))
  clearTimeout(next?.timer)
  next?.follow(Promise.resolve(undefined))
  return waiting.delete(keyOf(target))
}

/** Looks up the saved rights, then sends the update. Until then it can be changed or taken back. */
async function carryOut(target: PermissionTarget, isLastChance: boolean) {
  const key = keyOf(target)
  const look = isLastChance ? undefined : lookFirst(() => rightsOf(target))
  // With `isLastChance` there is no time to look up the saved rights. If the look-up
  // fails because the page closes, wait a tick: `visibilitychange` then sends the update.
  if (look) await look.catch(() => new Promise((later) => { setTimeout(later) }))
  const next = waiting.get(key)
  waiting.delete(key)
  clearTimeout(next?.timer)
  // In another session the same id may be somebody else's, so drop the update.
  if (!next?.isStillHere()) return
  async function save({ before, update }: Waiting) {
    const rights = look ? await withNewest(update, before, await look) : update
    before.rights.push(update)
    await send(target, rights)
    return rights
  }
  const request = save(next)
  // If the request fails while another update waits, don't report it: the waiting update includes these rights.
  next.follow(request.catch((error) => waiting.has(key) ? undefined : Promise.reject(error)))
  await request
}

/** Sends the waiting update for this person now. Resolves once it is saved. */
export async function sendPermissionUpdate(target: PermissionTarget, isLastChance = false): Promise<void> {
  const key = keyOf(target)
  const before = isLastChance ? undefined : sent.get(key)
  if (before) await before.catch(() => {})
  const next = waiting.get(key)
  if (next && (isLastChance || !sent.has(key))) {
    // Use `next.target`: the caller may know only the invitation, without its `kinfoldId`.
    const request = carryOut(next.target, isLastChance)
    sent.set(key, request)
    const leave = () => { if (sent.get(key) === request) sent.delete(key) }
    request.then(leave, leave)
  }
  // Rejects if the rights weren't saved, as callers rely on them. A newer request includes the rights of the one before.
  await (sent.get(key) ?? before)
}

/** Runs before the session ends or switches to another member, and when the page is hidden. */
function sendAll() {
  for (const { target } of [...waiting.values()]) sendPermissionUpdate(target, true).catch(() => {})
}
forgetWithMember({
  forget() {
    sendAll()
    // Nobody waits for these requests any more.
    sent.clear()
  },
})
document.addEventListener('visibilitychange', () => { if (document.hidden) sendAll() })
