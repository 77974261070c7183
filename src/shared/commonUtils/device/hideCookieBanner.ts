import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export function hideCookieBanner() {
  Orvia.rootScope.cookieAccepted = 'true'
  localStorage.setItem(OV_CONSTANTS.LOCAL_STORAGE_KEYS.cookieAccepted, 'true')
}
