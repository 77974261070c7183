import { OV_CONSTANTS } from '@/core/constants/first'
import { configConstant } from '@/core/environment'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { belongTo } from '@/core/storage/owners'
import { inTab } from '@/core/storage/stored'
import { decoded } from '@/shared/commonUtils/navigation/queryString'
import { isOwnHost } from '../session/leaveThroughPortal'

const { APIUrls: { endpoints }, templateUrls } = OV_CONSTANTS
belongTo('visitor', 'next', 'next_params')
/** This tab has gone to the portal. Kept per tab, as somebody else may sign in in another one. */
const isAway = inTab<boolean>('at_patient_portal', 'device')

/** Stores the wanted screen, as the portal's service drops parameters that it doesn't know. */
function park(next?: string, params?: string) {
  const { appStorage } = Orvia.services
  appStorage.set('next', next)
  appStorage.set('next_params', params)
}

/** Takes the wanted screen out of storage. Empty unless this tab has gone to the portal. */
export function takeParked(): { next?: string, params?: string } {
  const { appStorage } = Orvia.services
  const parked = isAway.get() ? { next: appStorage.get<string>('next'), params: appStorage.get<string>('next_params') } : {}
  isAway.remove()
  appStorage.remove('next')
  appStorage.remove('next_params')
  return parked
}

/** `next` and `params` may come from a link, so encode them. Otherwise they could change where the token is sent. */
function portalAddress(next = '', params = '') {
  const { decodeParams, encodeParams } = Orvia.services.commonUtils
  const wanted = `next=${encodeURIComponent(next)}&params=${params && encodeParams(decodeParams(params))}`
  return `${configConstant.BASE_API_URL}${endpoints.velmont_saml_login}/?RelayState=jwt_login&${wanted}`
}

/** The app's path, which the portal returns in `endpoint`: encoded as a whole, or with a plain query. */
function endpointOf(address: string) {
  const [, endpoint = ''] = (isOwnHost(address) && /^\?endpoint=(.*)/.exec(new URL(address.replace('#/', '')).search)) || []
  return endpoint.includes('?') ? endpoint : decoded(endpoint)
}

function comeBack(address: string) {
  const { commonUtils } = Orvia.services
  const endpoint = endpointOf(address)
  if (!endpoint.includes('register')) return void leaveFor('link_redirect', { endpoint })
  const known = commonUtils.getQueryStringParams(endpoint.replace('register/?', ''))
  const { next = known.next, params: next_param = known.next_param } = takeParked()
  void leaveFor('onboarding', { ...known, next, next_param })
}

/** Leaves the app for the portal, which sends the member back signed in or to a registration that knows them. */
export function patientPortalLogin(next?: string, params?: string) {
  const { services } = Orvia
  const address = portalAddress(next, params)
  isAway.set(true)
  if (!services.deviceService.isMobileApp) return location.replace(address)
  services.inAppBrowserService.openUntil(address, (url) => !!endpointOf(url), comeBack)
}

export function openPortalDialog(next?: string, params?: string) {
  const modal = Orvia.services.modalService.open({ templateUrl: templateUrls.ssoLoginModal, size: 'SIZE_504' })
  modal.result.then(() => {
    park(next, params)
    patientPortalLogin(next, params)
  }, () => {})
}
