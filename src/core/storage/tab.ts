import { shownSince } from '../backBySteps'
import { Orvia } from '../orvia'
import { forgetMember, forgetWithMember } from './forgetWithMember'
import { forgetTab } from './owners'
import { inTab } from './stored'

/** Whose session this tab has seen last. */
const tab = inTab<{ id?: string, session_id: string }>('user', 'signedIn')
/** The last member in this tab, since when, and the pages where their session ended. Sign-in leads only this member back to these pages. */
const lastOpen = inTab<{ name?: string, isGuest?: boolean, since: number, left?: string[] }>('last_open', 'visitor')
/** When a member last signed out in this tab. Signing out removes their name, but pages shown before that time are still theirs. */
let forgotten = 0
forgetWithMember({ forget: () => { if (tab.get()) forgotten = Date.now() } })

export function claimTab(id?: string, isGuest?: boolean) {
  tab.set({ id, session_id: crypto.randomUUID() })
  const last = lastOpen.get()
  lastOpen.set({ name: id, isGuest, since: last && last.name === id ? last.since : Date.now() })
}

/**
 * Ends an idle or expired session and notes `page`, so that only this member returns to
 * it. Not noted: `kinfold_switch`, whose address names the member, and in a browser pages
 * just opened by a link. On a phone, the link may come from a message to this member.
 */
export function endInTab(end: () => void, page?: string, isOnPhone = false) {
  const last = lastOpen.get()
  const shown = shownSince()
  // "Back" may have led past this member's pages. Then the page belongs to the member before them.
  const isOfOneBefore = !!shown && (last ? !!last.left && shown < last.since : shown < forgotten)
  end()
  if (!last && !isOfOneBefore) return lastOpen.remove()
  const { left = [], since, ...owner } = last ?? { since: forgotten }
  if (!page || (!shown && !isOnPhone) || page === 'kinfold_switch') lastOpen.set({ ...owner, since, left: left.filter((one) => one !== page) })
  else lastOpen.set({ ...!isOfOneBefore && owner, since, left: [...left, page] })
}
/**
 * Whether another member's session ended on `page`. An empty `name` is somebody
 * who is registering: they may be the guest whose session ended there.
 */
export function isLeftByAnother(page?: string | null, name?: string) {
  const last = lastOpen.get()
  return !!page && !!last?.left?.includes(page) && last.name !== name && !(name === '' && last.isGuest)
}

/** At start: removes what is left of a session that has ended, or changed its member, while the app was closed. */
export function forgetLastSession() {
  const { appStorage } = Orvia.services
  if (!appStorage.get('auth_token')) return forgetMember('expiry')
  const id = appStorage.get<UserInfo>('user_info')?.uuid
  const before = tab.get()
  if (id === before?.id) return
  // The address is still the last member's. What they left unfinished
  // there would end up in this member's record, so open the dashboard.
  if (before && shownSince()) history.replaceState(null, '', '#/dashboard/')
  forgetTab()
  claimTab(id, appStorage.get('is_guest_session', false))
}
