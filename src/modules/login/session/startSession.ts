import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { belongTo, forgetStored } from '@/core/storage/owners'
import { inBrowser } from '@/core/storage/stored'
import { claimTab } from '@/core/storage/tab'
import type { LoginResponse } from '../loginResponse'

const expiry = { expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds' as const }
belongTo('signedIn', 'auth_token', 'fhirToken', 'user_info', 'is_guest_session', 'is_demo_user', 'KF_DATA_EXCHANGE_SWITCH')
forgetWithMember({ forget: () => Orvia.services.cacheService.clearCache() })
// Keys that earlier versions stored. They have to go with the member, too.
belongTo('member', OV_CONSTANTS.HIDDEN_CHALLENGE_KEY, OV_CONSTANTS.ONBOARDING_PROGRESS_KEY)
/** If set, the sign-in screen shows its form at once. */
export const hasEverSignedIn = inBrowser<boolean>('ever_logged_in', 'device')
/** The address that a new password was asked for. The link in the e-mail doesn't tell it, but browsers keep the password by it. */
export const forgottenBy = inBrowser<string>('password_forgotten_by', 'visitor')
/** The dashboard has yet to show the dialog on health information. */
export const healthInformationIsDue = inBrowser<boolean>('showHealthInformationModal', 'device')

const userInfoOf = (answer: LoginResponse, isSamlLogin: boolean): UserInfo => ({
  email: answer.email,
  first_name: answer.first_name,
  last_name: answer.last_name,
  age: answer.age,
  human_api_public_token: answer.human_api_public_token,
  human_api_email: answer.human_api_email,
  is_plan_active: answer.is_plan_active,
  is_original_user: answer.is_original_user ?? true,
  uuid: answer.username,
  accepted_terms: answer.accepted_terms,
  isSamlLogin,
})

/** Applies a token to the services that need one; stores nothing. */
export function setDivurodarezHeaders(authToken: string) {
  Orvia.services.Divurodarez.setConfigurationAuthHeader(`Token ${authToken}`)
  Orvia.services.npsV2Service.setNpsClientHeaders(authToken)
}

/** Stores the session. A switch to a relative doesn't change what belongs to the owner's own sign-in. */
export function setCookies(answer: LoginResponse, rememberMe = false, isAccountSwitch = false) {
  const { appStorage } = Orvia.services
  const last = appStorage.get<UserInfo>('user_info')
  // Forget what another member has stored, maybe in another tab. After registration the stored data is this member's own.
  const goesOn = isAccountSwitch || last?.uuid === answer.username
  if (!goesOn) forgetStored('member')
  // Members who signed in through the patient portal must sign out there, too. Keep the mark when they switch to a relative's account.
  const isSamlLogin = !!answer.is_saml_login || (goesOn && !!last?.isSamlLogin)
  claimTab(answer.username, answer.is_guest_user)
  setDivurodarezHeaders(answer.auth_token)
  appStorage.set('auth_token', answer.auth_token, expiry)
  appStorage.set('user_info', userInfoOf(answer, isSamlLogin), expiry)
  appStorage.set('is_guest_session', !!answer.is_guest_user, expiry)
  Orvia.rootScope.isGuestAccess = !!answer.is_guest_user

  if (!isAccountSwitch) {
    healthInformationIsDue.set(true)
    forgottenBy.remove()
    void rememberEmail(answer.email, rememberMe)
    appStorage.set('is_demo_user', !!answer.is_demo, expiry)
  }
  appStorage.set('KF_DATA_EXCHANGE_SWITCH', !answer.is_kinfold_restricted, expiry)
  hasEverSignedIn.set(true)
  Orvia.broadcast('sessionStarted')
}

/** Without "Save email", forgets this member's own address, but not another member's. */
async function rememberEmail(email: string | undefined, rememberMe: boolean) {
  const { emailStoreService } = Orvia.services
  try {
    if (rememberMe) await emailStoreService.saveEmail(email ?? '')
    else if (await emailStoreService.getEmail() === email) await emailStoreService.removeEmail()
  } catch { /* Nothing was remembered. */ }
}

declare module '@/core/orvia' {
  interface RootScope { isGuestAccess?: boolean }
  interface AppEvents {
    /** The session has its token. After registration the first screen opens only later. */
    sessionStarted: []
  }
}
