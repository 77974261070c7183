import { forEverybody, forVisitorsOnly, pageAfterSleep } from '../../guard/pathOpens'
import { signInAgain } from '../../guard/signInAgain'
import { Orvia } from '../../orvia'

/** The session may have ended while another app was in front. Signing in again leads back to the same screen. */
export function checkSession() {
  const { appStorage, modalService } = Orvia.services
  const page = pageAfterSleep()
  if (!page || appStorage.get('auth_token') || forEverybody(page.state) || forVisitorsOnly(page.state)) return
  modalService.dismissAll()
  signInAgain(page.state, page.params, true)
}
