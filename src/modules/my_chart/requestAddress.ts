import { withoutKeys } from '@/core/modal/removeAddressKeys'
import { Orvia } from '@/core/orvia'

export interface PortalTrip {
  address: string
  returnTo: string
}

/** The portal's address with what the server needs to know of the member and of the way back. */
export function requestAddress(request: string, page: string, encryptedToken: string, language: string): PortalTrip {
  const [base = ''] = page.split('?')
  const returnTo = withoutKeys(page, ['isMyChartEnabled'])

  const [portal = '', portalQuery = ''] = request.split('?')
  const params = new URLSearchParams(portalQuery)
  const redirect = params.get('redirect_uri') ?? ''
  params.delete('redirect_uri')
  params.set('state', JSON.stringify({ auth_token: encryptedToken, url: `${base}?hasMyChartRedirectUrl=true` }))
  const back = encodeURIComponent(redirect).replace(/%2F/gi, '/')
  return { address: `${portal}?${params}&redirect_uri=${back}&lang=${language}`, returnTo }
}

/** The portal has codes of its own for languages. */
export async function getMyChartLanguage(): Promise<string> {
  const { commonUtils, dynamicSettingsService } = Orvia.services
  const { mychart } = await dynamicSettingsService.clientFeatures()
  return mychart?.tile_language_mapping?.[commonUtils.getCurrentLanguageCode()] ?? 'en'
}
