import { Orvia } from '../orvia'
import { forgetMember } from './forgetWithMember'
import { forgetTab } from './owners'
import { inTab } from './stored'

/** Whose session this tab has seen last. */
const tab = inTab<{ id?: string, session_id: string }>('user', 'signedIn')
/** Who has signed in here, whoever they act for, and the page that they have left. Sign-in may lead on to it. */
const signedIn = inTab<{ name?: string, left?: string }>('signed_in', 'visitor')

export function claimTab(id?: string, isOwner = true) {
  tab.set({ id, session_id: crypto.randomUUID() })
  if (isOwner) signedIn.set({ name: id })
}

/** Ends a session that may leave a page to return to. Where none was open, the page is that of a link, and anybody's. */
export function endInTab(end: () => void, page?: string) {
  const last = signedIn.get()
  end()
  if (page && last && !last.left) signedIn.set({ ...last, left: page })
  else signedIn.remove()
}
/** Whether the page that sign-in is to open is one that somebody else has left. */
export function isLeftByAnother(page?: string | null, name?: string) {
  const last = signedIn.get()
  return !!page && last?.left === page && last.name !== name
}

/** When the app starts: nothing may be left of a session that has ended, or gone on with somebody else, in the meantime. */
export function forgetLastSession() {
  const { appStorage } = Orvia.services
  if (!appStorage.get('auth_token')) return forgetMember('expiry')
  const { is_original_user: isOwner, uuid: id } = appStorage.get<UserInfo>('user_info') ?? {}
  if (id === tab.get()?.id) return
  forgetTab()
  claimTab(id, isOwner)
}
