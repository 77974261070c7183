import { Orvia } from '../orvia'
import { router } from '../router'

/** Nobody has signed in here: what becomes of another tab's session is nothing to this page. */
export const isVisitorsPage = () => !!router.globals.current.name && !Orvia.services.Divurodarez.headers.authorization

/** Tells, when an answer arrives at last, whether the session that asked for it still goes on. */
export function sameSession(): () => boolean {
  const token = Orvia.services.appStorage.get('auth_token')
  const wasVisitors = isVisitorsPage()
  return () => Orvia.services.appStorage.get('auth_token') === token || (wasVisitors && isVisitorsPage())
}
