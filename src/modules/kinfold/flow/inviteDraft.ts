import { askToLeave } from '@/core/askToLeave'
import { isOpenedAnew } from '@/core/backBySteps'
import { isSameId } from '@/core/isSameId'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { inTab } from '@/core/storage/stored'
import { wayBackIn } from '@/core/wayBack'
import { sanitizeObject } from '@/shared/commonUtils/errors/sanitizeObject'
import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'
import type { KinfoldPermissionUpdate } from '../permissions/permissionQueue'

const ADDING = ['add_kinfold_member', 'kinfold_permission']
const stored = inTab<KinfoldInviteDraft>('kinfoldInviteData')
/** Whether the member has filled in something about the person. If so, they are asked before they leave. */
export const isToldHere = inTab<boolean>('invite_told_here')
const refused = inTab<KinfoldInviteDraft>('refused_invite')
/** Rights chosen for a person who was refused, restored once the form is corrected. */
export const refusedRights = inTab<KinfoldPermissionUpdate & { of: string }>('kinfold_refused_rights')

/** What one screen of Kinfold hands to the next about a person who isn't invited yet. */
export function getKinfoldInviteData(): KinfoldInviteDraft | undefined {
  const draft = stored.get()
  return draft && sanitizeObject(draft)
}
/** The draft is sent as it is, so empty ids are left out. */
export const setKinfoldInviteData = ({ invite_id, kinfold_id, ...draft }: KinfoldInviteDraft) =>
  stored.set({ ...draft, ...invite_id && { invite_id }, ...kinfold_id && { kinfold_id } })
export const clearKinfoldInviteData = stored.remove
/**
 * Returns a function to call once the person is added, maybe after the page was left: it clears
 * their draft, but no other. `isOfPage` is false if the stored draft is another person's.
 */
export function forgetOnceAdded(isOfPage = true) {
  const sent = isOfPage ? stored.get() : undefined
  const draft = JSON.stringify(sent)
  return <T>(answer: T) => {
    if (!sent) return answer
    if (JSON.stringify(stored.get()) === draft) clearKinfoldInviteData()
    forgetRefused(sent)
    return answer
  }
}

/** Keeps a new person who was refused after the member had left, unless their form is open again. */
export function keepRefused(draft: KinfoldInviteDraft) {
  const isOnScreen = ADDING.includes(router.globals.current.name!) && JSON.stringify(getKinfoldInviteData()) === JSON.stringify(draft)
  const { invitee_date_of_birth, invitee_email, invitee_first_name, invitee_last_name, invitee_profile_photo, is_adult, relationship } = draft
  if (isOnScreen || draft.username || draft.related_member_username) return
  refused.set({ invitee_date_of_birth, invitee_email, invitee_first_name, invitee_last_name, invitee_profile_photo, is_adult, relationship })
}
const nameOf = (draft?: KinfoldInviteDraft) => `${draft?.invitee_first_name} ${draft?.invitee_last_name}`
/**
 * Drops the rights chosen for a person who was given up: otherwise a
 * namesake would get them. The rights of the person in `refused` stay.
 */
export function forgetRights() { if (refusedRights.get()?.of !== nameOf(refused.get())) refusedRights.remove() }
/** Forgets the refused person once they are added or their page is open again. */
export function forgetRefused(draft: KinfoldInviteDraft) { if (nameOf(refused.get()) === nameOf(draft)) refused.remove() }
/** Hands the refused person to the form for somebody new, once. */
export function takeRefused() {
  const draft = refused.get()
  refused.remove()
  if (draft) setKinfoldInviteData(draft)
  return draft
}

/**
 * The draft that a page was opened with. `undefined` if the stored one is another
 * person's, or, when adding, of somebody who belongs to the Kinfold already.
 */
export function getDraftOfPage({ draft, kinfoldID, inviteId }: RouteParams): KinfoldInviteDraft | undefined {
  if (draft) setKinfoldInviteData(draft)
  const last = getKinfoldInviteData()
  // Ignore another person's draft: the invitation would go to their e-mail address.
  const isOfPage = kinfoldID ? isSameId(last?.kinfold_id, kinfoldID) : inviteId ? isSameId(last?.invite_id, inviteId) : !last?.kinfold_id
  if (!last || !isOfPage) return undefined
  forgetRefused(last)
  return last
}

/**
 * For the pages after the form for somebody new: asks before the member leaves, as only "Back"
 * keeps the person's data. Returns a function that runs the page's own way back without asking.
 */
export function askAboutPerson({ addingNewMember }: RouteParams) {
  let isGoingBack = false
  askToLeave(() => !!addingNewMember && !!stored.get() && !!isToldHere.get() && !isGoingBack && !location.hash.startsWith('#/kinfold/add/'))
  return (goBack: () => unknown) => {
    isGoingBack = true
    void goBack()
    isGoingBack = false
  }
}

/**
 * The draft that the form for somebody new begins with. Ignores drafts that other pages have left: of
 * Kinfold members, of people with an account (unless their card opened the form), and of suggestions,
 * if "Back" opened the form. The form's own drafts are those with a record as `relationship`.
 */
export function getDraftOfForm({ inviteId, params }: RouteParams) {
  const draft = getKinfoldInviteData()
  const isKnown = draft?.kinfold_id || draft?.related_member_username
  const isOwn = draft?.relationship instanceof Object
  const isForHere = wayBackIn({ params }).isOfCard
    || (!draft?.username && (isOwn ? !!params || !isOpenedAnew() : !!params && (!!inviteId || isOpenedAnew())))
  return isForHere && !isKnown && isSameId(draft?.invite_id || '', inviteId || '') ? draft : undefined
}

declare module '@/core/wayBack' {
  interface BackParams {
    /** The form was opened by somebody's card. */
    isOfCard?: boolean
  }
}
