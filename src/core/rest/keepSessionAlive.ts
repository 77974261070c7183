import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'

const KEYS = [
  'isAdminImpersonation', 'auth_token', 'user_info', 'is_guest_session', 'KF_DATA_EXCHANGE_SWITCH', 'is_demo_user',
]
const lifetime = { expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds' } as const

/** Prolongs the session with each answer, as long as the member uses the app. */
export function keepSessionAlive() {
  const { appStorage } = Orvia.services
  for (const key of KEYS) {
    const value = appStorage.get(key)
    if (value) appStorage.set(key, value, lifetime)
  }
}
