import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'

/** Stands behind the map of a building, which is a screen of its own. */
export function IndoorMapCtrl({ commonUtils, gozioMapService, placeService }: Services, { params }: ScreenInputs) {
  const newest = latest()
  async function open() {
    if (!params.placeId) return void leadOn('page_not_found')
    try {
      const details = await newest(placeService.getIndoorMapDetails(String(params.placeId)))
      await gozioMapService.startGozioApp(details)
    } catch (error) {
      const { status } = error as ApiError
      const isOffline = !status || status < 0
      commonUtils.openErrorModal(isOffline, !isOffline, false, undefined, true, status)
    }
  }
  void open()
  return {
    title: commonUtils.getTranslatedTitle('indoor_map'),
    goBack: () => { void leadBack(OV_CONSTANTS.APP_ROUTES.GOZIO.EXPLORE) },
  }
}
export type IndoorMapCtrl = ReturnType<typeof IndoorMapCtrl>
