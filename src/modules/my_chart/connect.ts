import { OV_CONSTANTS } from '@/core/constants'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { leaveForSite } from '@/core/native/leaveForSite'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { leftForPortal } from '@/core/start/leftForPortal'
import { getMyChartLanguage, requestAddress } from './requestAddress'

/** The screen to go back to when the member gives up. `stateParams` is built like a page's way back. */
export interface BackRecord { state: string, stateParams?: { params?: RouteParams } }

/** Replaces the page that asked for the portal: "Back" to it would only ask again. */
export function goBack(back?: BackRecord) {
  if (back) void leadBack(OV_CONSTANTS.LANDING_PAGE, {}, { to: { back: back.state, params: back.stateParams?.params }, replace: true })
}

/** Leads to the portal's own sign-in, through the platform's server. */
export async function startConnection(request?: string, back?: BackRecord) {
  const { appStorage, commonUtils, deviceService, dynamicSettingsService } = Orvia.services
  request ??= (await dynamicSettingsService.memberDynamicSettings()).client_mychart_integration_request_url
  if (!request || !isSafeAddress(request)) throw new Error('The patient portal has no safe address.')
  const token = await commonUtils.encryptDataInRSA(appStorage.get<string>('auth_token') ?? '')
  const trip = requestAddress(request, location.href, token, await getMyChartLanguage())
  leftForPortal.set(trip.returnTo)
  if (deviceService.isMobileApp) connectOnPhone(trip.address, back)
  else await leaveForSite(trip.address)
}

function connectOnPhone(address: string, back?: BackRecord) {
  const { dynamicSettingsService, inAppBrowserService, myChartUtils, profileService } = Orvia.services
  const app = location.href.split('#')[0]!
  let hasReturned = false
  inAppBrowserService.openUntil(address, (url) => url !== address && url.startsWith(app), (url) => {
    hasReturned = true
    profileService.clearProfileCache()
    dynamicSettingsService.clearMemberDynamicSettingsCache()
    const target = returnAddress(url, leftForPortal.get())
    leftForPortal.set('')
    addEventListener('hashchange', () => {
      // If no other page is opening, reload this one: the portal is linked now.
      if (!router.globals.transition) void router.stateService.go('.', {}, { reload: true, location: 'replace' })
      myChartUtils.handleMyChartErrorRedirection(target)
    }, { once: true })
    location.replace(target)
  }).addEventListener('exit', () => { if (!hasReturned) goBack(back) })
}

/** The page that the member left, marked to load anew, with the portal's error if there was one. */
export function returnAddress(loading: string, stored?: string): string {
  const answer = new URLSearchParams(loading.split('?')[1])
  const target = answer.has('hasMyChartRedirectUrl') && stored ? stored : loading
  answer.delete('hasMyChartRedirectUrl')
  const error = answer.has('myChartError') ? `&${answer}` : ''
  return `${target}${target.includes('?') ? '&' : '?'}refresh=true${error}`
}
