import { Orvia } from '../orvia'
import { router } from '../router'

/** Nobody has signed in on this page, so it doesn't matter if another tab's session changes. */
export const isVisitorsPage = () => !!router.globals.current.name && !Orvia.services.Divurodarez.headers.authorization

/** Returns a function that says, when a late answer arrives, whether the session is still the same. */
export function sameSession(): () => boolean {
  const token = Orvia.services.appStorage.get('auth_token')
  const wasVisitors = isVisitorsPage()
  return () => Orvia.services.appStorage.get('auth_token') === token || (wasVisitors && isVisitorsPage())
}
