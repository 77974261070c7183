import { inTab } from '@/core/storage/stored'
import { sanitizeObject } from '@/shared/commonUtils/errors/sanitizeObject'
import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'

const stored = inTab<KinfoldInviteDraft>('kinfoldInviteData')

/** What one screen of Kinfold hands to the next about a person who isn't invited yet. */
export function getKinfoldInviteData(): KinfoldInviteDraft | undefined {
  const draft = stored.get()
  return draft && sanitizeObject(draft)
}
export const setKinfoldInviteData = stored.set
export const clearKinfoldInviteData = stored.remove
