import { OV_CONSTANTS } from '../../constants'
import { signInAgain } from '../../guard/signInAgain'
import { Orvia } from '../../orvia'
import { router } from '../../router'

const { STATES_WITHOUT_AUTH, STATES_WITH_OR_WITHOUT_AUTH } = OV_CONSTANTS

/** The session may have ended while another app was in front. Signing in again leads back to the same screen. */
export function checkSession() {
  const { appStorage, modalService } = Orvia.services
  const { current: { name = '' }, params } = router.globals
  if (appStorage.get('auth_token') || [...STATES_WITHOUT_AUTH, ...STATES_WITH_OR_WITHOUT_AUTH].includes(name)) return
  modalService.dismissAll()
  signInAgain(name, params, true)
}
