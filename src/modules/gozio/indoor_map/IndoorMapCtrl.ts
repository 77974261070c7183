/*
 * Loads a place's map details and hands them to the map service, which opens the indoor map over
 * this page and decides by the current route between showing the map and navigating.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whileHere } from '@/core/whileHere'

/** Opens the phone's indoor map, and stays as the page behind it. */
export function IndoorMapCtrl({ commonUtils, gozioMapService, placeService }: Services, { params }: ScreenInputs) {
  const here = whileHere()
  return reactive({
    title: commonUtils.getTranslatedTitle('indoor_map'),
    map: loading(async () => {
      if (!params.placeId) return void leadOn('page_not_found')
      // A failed opening does not reach `map`: the service shows the error itself and leads back
      // to the explore page.
      await gozioMapService.startGozioApp(await here(placeService.getIndoorMapDetails(String(params.placeId))))
    }),
    goBack: () => { void leadBack(OV_CONSTANTS.APP_ROUTES.GOZIO.EXPLORE, {}, { replace: true }) },
  })
}
export type IndoorMapCtrl = ReturnType<typeof IndoorMapCtrl>
