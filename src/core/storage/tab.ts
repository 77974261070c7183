import { shownSince } from '../backBySteps'
import { Orvia } from '../orvia'
import { forgetMember, forgetWithMember } from './forgetWithMember'
import { forgetTab } from './owners'
import { inTab } from './stored'

/** Whose session this tab has seen last. */
const tab = inTab<{ id?: string, session_id: string }>('user', 'signedIn')
/** Whose pages were open here last, since when, and those that were left. Sign-in may lead on to them. */
const lastOpen = inTab<{ name?: string, isGuest?: boolean, since: number, left?: string[] }>('last_open', 'visitor')
/** Who signs out leaves no name, but what was open before that is nobody else's. */
let forgotten = 0
forgetWithMember({ forget: () => { if (tab.get()) forgotten = Date.now() } })

export function claimTab(id?: string, isGuest?: boolean) {
  tab.set({ id, session_id: crypto.randomUUID() })
  const last = lastOpen.get()
  lastOpen.set({ name: id, isGuest, since: last && last.name === id ? last.since : Date.now() })
}

/**
 * Ends a session against its member's wish, who may return to the page that is left. One that a link has only just opened is
 * anybody's, and so is one that names its member itself. On a phone a message may have opened it, for this member alone.
 */
export function endInTab(end: () => void, page?: string, isOnPhone = false) {
  const last = lastOpen.get()
  const shown = shownSince()
  // "Back" may lead past this member's pages to those of the one before.
  const isOfOneBefore = !!shown && (last ? !!last.left && shown < last.since : shown < forgotten)
  end()
  if (!last && !isOfOneBefore) return lastOpen.remove()
  const { left = [], since, ...owner } = last ?? { since: forgotten }
  if (!page || (!shown && !isOnPhone) || page === 'kinfold_switch') lastOpen.set({ ...owner, since, left: left.filter((one) => one !== page) })
  else lastOpen.set({ ...!isOfOneBefore && owner, since, left: [...left, page] })
}
/** Whether the page that is to open is one that somebody else has left. Whoever registers has no name yet, but may have been a guest. */
export function isLeftByAnother(page?: string | null, name?: string) {
  const last = lastOpen.get()
  return !!page && !!last?.left?.includes(page) && last.name !== name && !(name === '' && last.isGuest)
}

/** When the app starts: nothing may be left of a session that has ended, or gone on with somebody else, in the meantime. */
export function forgetLastSession() {
  const { appStorage } = Orvia.services
  if (!appStorage.get('auth_token')) return forgetMember('expiry')
  const id = appStorage.get<UserInfo>('user_info')?.uuid
  const before = tab.get()
  if (id === before?.id) return
  // A page of the last member's: what was begun there for one of them would go on in the other's record.
  if (before && shownSince()) history.replaceState(null, '', '#/dashboard/')
  forgetTab()
  claimTab(id, appStorage.get('is_guest_session', false))
}
