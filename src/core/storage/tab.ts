import { Orvia } from '../orvia'
import { forgetMember } from './forgetWithMember'
import { forgetTab } from './owners'
import { inTab } from './stored'

/** Whose session this tab has seen last. */
const tab = inTab<{ id?: string, session_id: string }>('user', 'signedIn')
export const claimTab = (id?: string) => tab.set({ id, session_id: crypto.randomUUID() })

/** When the app starts: nothing may be left of a session that has ended, or gone on with somebody else, in the meantime. */
export function forgetLastSession() {
  const { appStorage } = Orvia.services
  if (!appStorage.get('auth_token')) return forgetMember('expiry')
  const id = appStorage.get<UserInfo>('user_info')?.uuid
  if (id === tab.get()?.id) return
  forgetTab()
  claimTab(id)
}
