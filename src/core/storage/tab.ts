import { shownSince } from '../backBySteps'
import { Orvia } from '../orvia'
import { forgetMember } from './forgetWithMember'
import { forgetTab } from './owners'
import { inTab } from './stored'

/** Whose session this tab has seen last. */
const tab = inTab<{ id?: string, session_id: string }>('user', 'signedIn')
/** Whose pages were open here last, since when, and the one that was left. Sign-in may lead on to it. */
const lastOpen = inTab<{ name?: string, since: number, left?: string }>('last_open', 'visitor')

export function claimTab(id?: string) {
  tab.set({ id, session_id: crypto.randomUUID() })
  const last = lastOpen.get()
  lastOpen.set({ name: id, since: last && last.name === id ? last.since : Date.now() })
}

/** Ends a session that may leave a page to return to. Afterwards the page of a link is anybody's, but not one that was open before. */
export function endInTab(end: () => void, page?: string) {
  const last = lastOpen.get()
  const shown = shownSince()
  end()
  if (!page || !last || (last.left && !shown)) return lastOpen.remove()
  // "Back" may lead past this member's pages to those of the one before.
  const isOfOneBefore = !!last.left && shown! < last.since
  lastOpen.set({ ...last, left: page, name: isOfOneBefore ? undefined : last.name })
}
/** Whether the page that sign-in is to open is one that somebody else has left. */
export function isLeftByAnother(page?: string | null, name?: string) {
  const last = lastOpen.get()
  return !!page && last?.left === page && last.name !== name
}

/** When the app starts: nothing may be left of a session that has ended, or gone on with somebody else, in the meantime. */
export function forgetLastSession() {
  const { appStorage } = Orvia.services
  if (!appStorage.get('auth_token')) return forgetMember('expiry')
  const id = appStorage.get<UserInfo>('user_info')?.uuid
  const before = tab.get()
  if (id === before?.id) return
  // The page is the last member's: what was begun there for one of them would go on in the other's record.
  if (before) history.replaceState(null, '', '#/dashboard/')
  forgetTab()
  claimTab(id)
}
