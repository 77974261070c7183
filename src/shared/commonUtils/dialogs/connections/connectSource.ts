import { areaService } from '@/core/areaService'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ConnectResult } from '@/modules/dashboard/summary/figures'

/** Lets the member connect a device or app, and reads the list of sources anew. */
export async function connectSource() {
  const { appStorage } = Orvia.services
  const aggregator = areaService('dodirUPIService')!
  const result = await new Promise<ConnectResult | undefined>((resolve) => {
    aggregator.setFunctionPointers(() => resolve(undefined), (_, connected) => resolve(connected))
    aggregator.humanConnect('wellness')
  })
  if (result) {
    const { human_api_public_token } = await aggregator.dodirUPIConnect(result)
    appStorage.set('user_info', { ...appStorage.get<UserInfo>('user_info'), human_api_public_token }, {
      expires: OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds',
    })
  }
  const { connected_sources = [] } = await aggregator.getDodirUPISources()
  appStorage.set('source_count', connected_sources.length)
}
