import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'

/** A session that came through the patient portal ends there, too. */
export function leaveThroughPortal(token: string, loginStateParams: RouteParams) {
  const { commonUtils, deviceService } = Orvia.services
  const address = `${configConstant.BASE_API_URL}${OV_CONSTANTS.APIUrls.endpoints.velmont_saml_logout}?token=${token}`
  if (!deviceService.isMobileApp) return location.replace(address)
  Orvia.services.inAppBrowserService.openUntil(address, (url) => url !== address && isOwnHost(url), () => {
    void commonUtils.goToState('login', loginStateParams, undefined, undefined, undefined, false, true)
  })
}

/** Whether the portal has sent the browser back to us: our host itself, not an address that merely names it. */
export function isOwnHost(address: string) {
  try { return new URL(address).host === configConstant.WEB_APP_DOMAIN } catch { return false }
}
