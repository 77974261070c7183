import { OV_CONSTANTS } from '../../constants'
import { Orvia } from '../../orvia'
import { router } from '../../router'
import { addressParams, encodeParams } from '../../wayBack'

const { STATES_WITHOUT_AUTH, STATES_WITH_OR_WITHOUT_AUTH } = OV_CONSTANTS

/** The session may have ended while another app was in front. Signing in again leads back to the same screen. */
export function checkSession() {
  const { accountsService, appStorage, modalService } = Orvia.services
  const { current: { name = '' }, params } = router.globals
  if (appStorage.get('auth_token') || [...STATES_WITHOUT_AUTH, ...STATES_WITH_OR_WITHOUT_AUTH].includes(name)) return
  modalService.dismissAll()
  accountsService.logout(true, true, { next: name, params: encodeParams(addressParams(name, params)) })
}
