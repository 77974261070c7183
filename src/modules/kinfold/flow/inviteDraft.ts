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
/** Whether the member has told something of them, and not just gone on with what was known. */
export const isToldHere = inTab<boolean>('invite_told_here')
const refused = inTab<KinfoldInviteDraft>('refused_invite')
/** Chosen for somebody of whom something was refused. They are there again once that is set right. */
export const refusedRights = inTab<KinfoldPermissionUpdate & { of: string }>('kinfold_refused_rights')

/** What one screen of Kinfold hands to the next about a person who isn't invited yet. */
export function getKinfoldInviteData(): KinfoldInviteDraft | undefined {
  const draft = stored.get()
  return draft && sanitizeObject(draft)
}
/** It goes to the platform as it stands, so ids that nobody has yet are left out. */
export const setKinfoldInviteData = ({ invite_id, kinfold_id, ...draft }: KinfoldInviteDraft) =>
  stored.set({ ...draft, ...invite_id && { invite_id }, ...kinfold_id && { kinfold_id } })
export const clearKinfoldInviteData = stored.remove
/**
 * For the moment when somebody is added, which may come after their page was left: nothing begins with them again. By then the
 * draft may be another's, and on the page of an invitation it may be so from the start.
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

/** Somebody new whom the platform has refused once the member had left. Whoever has come back to them meanwhile has them there. */
export function keepRefused(draft: KinfoldInviteDraft) {
  const isOnScreen = ADDING.includes(router.globals.current.name!) && JSON.stringify(getKinfoldInviteData()) === JSON.stringify(draft)
  const { invitee_date_of_birth, invitee_email, invitee_first_name, invitee_last_name, invitee_profile_photo, is_adult, relationship } = draft
  if (isOnScreen || draft.username || draft.related_member_username) return
  refused.set({ invitee_date_of_birth, invitee_email, invitee_first_name, invitee_last_name, invitee_profile_photo, is_adult, relationship })
}
const nameOf = (draft?: KinfoldInviteDraft) => `${draft?.invitee_first_name} ${draft?.invitee_last_name}`
/** Nobody gets the rights of a namesake who was given up. Those of whoever waits to be there again stay. */
export function forgetRights() { if (refusedRights.get()?.of !== nameOf(refused.get())) refusedRights.remove() }
/** They have been added by now, or the member has come back to them and may give them up. */
export function forgetRefused(draft: KinfoldInviteDraft) { if (nameOf(refused.get()) === nameOf(draft)) refused.remove() }
/** For whoever adds somebody: they haven't given them up. */
export function takeRefused() {
  const draft = refused.get()
  refused.remove()
  if (draft) setKinfoldInviteData(draft)
  return draft
}

/**
 * The draft that a page was opened with: whoever comes back to it may have opened somebody else's meanwhile. Nobody is invited or
 * signed for who belongs to the Kinfold already.
 */
export function getDraftOfPage({ draft, kinfoldID, inviteId }: RouteParams): KinfoldInviteDraft | undefined {
  if (draft) setKinfoldInviteData(draft)
  const last = getKinfoldInviteData()
  // Somebody else's address must never get in here.
  const isOfPage = kinfoldID ? isSameId(last?.kinfold_id, kinfoldID) : inviteId ? isSameId(last?.invite_id, inviteId) : !last?.kinfold_id
  if (!last || !isOfPage) return undefined
  forgetRefused(last)
  return last
}

/**
 * For the pages behind the form for somebody new: every way but "Back" loses whom the member has filled in there. Returns what runs
 * the page's own way back.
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
 * What the form for somebody new begins with. Whoever has left another page may have left a draft about somebody who belongs to
 * the Kinfold already, or whose card they had opened: an account is named on the form of that card alone, and "Back" from a
 * suggestion leads to a form that isn't about them. With the relation's whole record it is the form's own.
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
