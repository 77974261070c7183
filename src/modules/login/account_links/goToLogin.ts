import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Links from e-mails also open while somebody is signed in, and the sign-in screen is closed to members. */
export function goToLogin() {
  const { appStorage, commonUtils } = Orvia.services
  void commonUtils.goToState(appStorage.get('auth_token') ? OV_CONSTANTS.LANDING_PAGE : 'login')
}
