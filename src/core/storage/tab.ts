import { shownSince } from '../backBySteps'
import { Orvia } from '../orvia'
import { forgetMember } from './forgetWithMember'
import { forgetTab } from './owners'
import { inTab } from './stored'

/** Whose session this tab has seen last. */
const tab = inTab<{ id?: string, session_id: string }>('user', 'signedIn')
/** Whose pages were open here last, since when, and the one that was left: none of theirs where it is empty. Sign-in may lead on to it. */
const lastOpen = inTab<{ name?: string, since: number, left?: string }>('last_open', 'visitor')

export function claimTab(id?: string) {
  tab.set({ id, session_id: crypto.randomUUID() })
  const last = lastOpen.get()
  lastOpen.set({ name: id, since: last && last.name === id ? last.since : Date.now() })
}

/**
 * Ends a session that may leave a page to return to. One that a link has only just opened is anybody's, and so is one that
 * names its member itself.
 */
export function endInTab(end: () => void, page?: string) {
  const last = lastOpen.get()
  const shown = shownSince()
  end()
  if (!page || !last) return lastOpen.remove()
  if (!shown || page === 'kinfold_switch') return lastOpen.set({ ...last, left: '' })
  // "Back" may lead past this member's pages to those of the one before.
  const isOfOneBefore = last.left !== undefined && shown < last.since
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
  // A page of the last member's: what was begun there for one of them would go on in the other's record.
  if (before && shownSince()) history.replaceState(null, '', '#/dashboard/')
  forgetTab()
  claimTab(id)
}
