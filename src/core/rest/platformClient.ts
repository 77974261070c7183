/*
 * Points the shared REST client at the platform and gives it a closing slash and the headers for
 * JSON and the portal.
 */
import { THEME_CONSTANTS } from '../edition'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'

export function configurePlatformClient() {
  const { deviceService, Divurodarez } = Orvia.services
  Divurodarez.setBaseUrl(configConstant.BASE_API_URL)
  Divurodarez.setRequestSuffix('/')
  // Spreading `false` adds nothing, so browsers send no version header.
  Divurodarez.setDefaultHeaders({
    Accept: 'application/json',
    'Content-Type': 'application/json',
    Portal: THEME_CONSTANTS.PORTAL,
    'App-Portal': THEME_CONSTANTS.APP_PORTAL,
    ...deviceService.isMobileApp && { 'X-VERSION': configConstant.APP_VERSION },
  })
}
