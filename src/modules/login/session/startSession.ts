import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { forgetMember } from '@/core/storage/forgetWithMember'
import type { LoginResponse } from '../loginResponse'
import './sessionKeys'

const expiry = { expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds' as const }

const userInfoOf = (answer: LoginResponse): UserInfo => ({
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
  isSamlLogin: !!answer.is_saml_login,
})

/** Applies a token to the services that ask for one; stores nothing. */
export function setDivurodarezHeaders(authToken: string) {
  Orvia.services.Divurodarez.setConfigurationAuthHeader(`Token ${authToken}`)
  Orvia.services.npsV2Service.setNpsClientHeaders(authToken)
}

/** Writes the keys that make a session. An account switch leaves what belongs to the owner's own sign-in. */
export function setCookies(answer: LoginResponse, rememberMe = false, isAccountSwitch = false) {
  const { appStorage } = Orvia.services
  // Who has just registered is here already.
  const isNew = appStorage.get<UserInfo>('user_info')?.uuid !== answer.username
  if (!isAccountSwitch && isNew) forgetMember('sign-in')
  setDivurodarezHeaders(answer.auth_token)
  appStorage.set('auth_token', answer.auth_token, expiry)
  appStorage.set('user_info', userInfoOf(answer), expiry)
  appStorage.set('is_guest_session', !!answer.is_guest_user, expiry)
  Orvia.rootScope.isGuestAccess = !!answer.is_guest_user

  if (!isAccountSwitch) {
    localStorage.setItem('showHealthInformationModal', 'true')
    void rememberEmail(answer.email, rememberMe)
    appStorage.set('is_demo_user', !!answer.is_demo, expiry)
  }
  appStorage.set('KF_DATA_EXCHANGE_SWITCH', !answer.is_kinfold_restricted, expiry)
  localStorage.setItem('ever_logged_in', 'true')
  Orvia.broadcast('sessionStarted')
}

/** Without "Save email" this member's own address is forgotten; another member's stays. */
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
    /** There is a token. For who has just registered, the first screen comes later. */
    sessionStarted: []
  }
}
