import { sanitizeObject } from '@/shared/commonUtils/errors/sanitizeObject'
import type { KinfoldInviteDraft } from '../kinfoldMember'

const DRAFT = 'kinfoldInviteData'

/** What one screen of Kinfold hands to the next about a person who isn't invited yet. */
export function getKinfoldInviteData(): KinfoldInviteDraft | undefined {
  try {
    const draft = JSON.parse(localStorage.getItem(DRAFT) ?? 'null') as KinfoldInviteDraft | null
    return draft ? sanitizeObject(draft) : undefined
  } catch { return undefined }
}
export const setKinfoldInviteData = (draft: KinfoldInviteDraft) => localStorage.setItem(DRAFT, JSON.stringify(draft))
export const clearKinfoldInviteData = () => localStorage.removeItem(DRAFT)
