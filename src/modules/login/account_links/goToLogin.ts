import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'

const isSignedIn = () => !!Orvia.services.appStorage.get('auth_token')

/** Links from e-mails also open while somebody is signed in, and the sign-in screen is closed to members. */
const loginPage = () => isSignedIn() ? OV_CONSTANTS.LANDING_PAGE : 'login'
export const goToLogin = () => { void leaveFor(loginPage()) }
export const loginLink = () => router.stateService.href(loginPage())!

/** Registration is closed to members, too. */
export function goToRegistration() {
  if (isSignedIn()) Orvia.services.commonUtils.guestSignUp()
  else void leaveFor('onboarding')
}
