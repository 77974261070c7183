import { openAddress } from '@/core/native/openAddress'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { passwordsOutside, registrationOutside } from '@/shared/commonUtils/navigation/outsideAccounts'

const isSignedIn = () => !!Orvia.services.appStorage.get('auth_token')

/** E-mailed links may open in somebody else's session, so that ends first. */
export function goToLogin() {
  if (isSignedIn()) Orvia.services.accountsService.logout()
  else void leaveFor('login')
}

/** Members can't open the registration, so they are signed out first. */
export function goToRegistration() {
  if (isSignedIn()) Orvia.services.commonUtils.guestSignUp()
  else if (!openAddress(registrationOutside())) void leaveFor('onboarding')
}

export function goToNewPassword() {
  if (!openAddress(passwordsOutside())) void openPage('forgot_password')
}
