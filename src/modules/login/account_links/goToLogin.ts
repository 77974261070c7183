import { openAddress } from '@/core/native/openAddress'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { passwordsOutside, registrationOutside } from '@/shared/commonUtils/navigation/outsideAccounts'

const isSignedIn = () => !!Orvia.services.appStorage.get('auth_token')

/** Links from e-mails also open while somebody is signed in, who may be somebody else. */
export function goToLogin() {
  if (isSignedIn()) Orvia.services.accountsService.logout()
  else void leaveFor('login')
}

/** Registration is closed to members, too. */
export function goToRegistration() {
  if (isSignedIn()) Orvia.services.commonUtils.guestSignUp()
  else if (!openAddress(registrationOutside())) void leaveFor('onboarding')
}

export function goToNewPassword() {
  if (!openAddress(passwordsOutside())) void openPage('forgot_password')
}
