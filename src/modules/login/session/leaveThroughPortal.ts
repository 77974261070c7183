import { OV_CONSTANTS } from '@/core/constants/first'
import { configConstant, webPortal } from '@/core/environment'
import { Orvia } from '@/core/orvia'

/** A session that came through the patient portal ends there, too. On the phone sign-in opens behind the portal's page. */
export function leaveThroughPortal(token: string, signIn: () => void) {
  const { deviceService, inAppBrowserService } = Orvia.services
  const address = `${configConstant.BASE_API_URL}${OV_CONSTANTS.APIUrls.endpoints.velmont_saml_logout}?token=${token}`
  if (!deviceService.isMobileApp) return location.replace(address)
  let hasReturned = false
  inAppBrowserService.openUntil(address, (url) => url !== address && isOwnHost(url), () => {
    hasReturned = true
    signIn()
  }).addEventListener('exit', () => { if (!hasReturned) signIn() })
}

/** Whether the portal has led back to our host, not to an address that merely names it. */
export function isOwnHost(address: string) {
  try { return new URL(address).host === new URL(webPortal).host } catch { return false }
}
