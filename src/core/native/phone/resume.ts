import { OV_CONSTANTS } from '../../constants'
import { pageAfterSleep } from '../../guard/pathOpens'
import { signInAgain } from '../../guard/signInAgain'
import { Orvia } from '../../orvia'

const { STATES_WITHOUT_AUTH, STATES_WITH_OR_WITHOUT_AUTH } = OV_CONSTANTS

/** The session may have ended while another app was in front. Signing in again leads back to the same screen. */
export function checkSession() {
  const { appStorage, modalService } = Orvia.services
  const page = pageAfterSleep()
  if (!page || appStorage.get('auth_token') || [...STATES_WITHOUT_AUTH, ...STATES_WITH_OR_WITHOUT_AUTH].includes(page.state)) return
  modalService.dismissAll()
  signInAgain(page.state, page.params, true)
}
