import { inTab } from '@/core/storage/stored'
import { sanitizeObject } from '@/shared/commonUtils/errors/sanitizeObject'
import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'

const stored = inTab<KinfoldInviteDraft>('kinfoldInviteData')

/** What one screen of Kinfold hands to the next about a person who isn't invited yet. */
export function getKinfoldInviteData(): KinfoldInviteDraft | undefined {
  const draft = stored.get()
  return draft && sanitizeObject(draft)
}
/** It goes to the platform as it stands, so ids that nobody has yet are left out. */
export const setKinfoldInviteData = ({ invite_id, kinfold_id, ...draft }: KinfoldInviteDraft) =>
  stored.set({ ...draft, ...invite_id && { invite_id }, ...kinfold_id && { kinfold_id } })
export const clearKinfoldInviteData = stored.remove
