import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'

/** Links from e-mails also open while somebody is signed in, and the sign-in screen is closed to members. */
export function goToLogin() {
  const { appStorage } = Orvia.services
  void leaveFor(appStorage.get('auth_token') ? OV_CONSTANTS.LANDING_PAGE : 'login')
}
