/*
 * Finds the tile that belongs to the route and prepares its title, mode and loading state for the
 * page. An unknown tile leads to the not-found page, and a visit that didn't come through the data
 * tile state is sent there first. Both return early, so the banner and the timer are touched only
 * by the visit that stays.
 */
import { onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { after } from '@/core/timers'

const {
  IFRAME_TITLE_LANGUAGE_MAPPING, IFRAMES, MYCHART_DATATILE_STATE, MYCHART_LOADTIME, ROUTE_STATES: { PAGE_NOT_FOUND },
} = OV_CONSTANTS
interface Tile { title: string, dataSubitem: string }
const tiles = IFRAMES as [key: string, tile: Tile][]

/** A page of the patient portal within the app. */
export function IframeCtrl({ commonUtils }: Services, { params }: ScreenInputs) {
  const { rootScope } = Orvia
  const { name } = router.globals.current
  const vm = reactive({ title: '', tileMode: '', mychartLoading: true })

  // Without `iframeKey`, the tile is found by the route's name.
  const [iframeKey, tile] = tiles.find(([key, { dataSubitem }]) => params.iframeKey ? key === params.iframeKey : dataSubitem === name) ?? []
  if (!tile) {
    void leadOn(PAGE_NOT_FOUND)
    return vm
  }
  if (params.referer !== MYCHART_DATATILE_STATE) {
    void leadOn(MYCHART_DATATILE_STATE, { tileState: tile.dataSubitem, iframeKey })
    return vm
  }

  commonUtils.toggleSmartBanner(name!)
  // `name` was read at the start, so this call gets the same name as the first one, even if the
  // route has changed by then.
  onScopeDispose(() => commonUtils.toggleSmartBanner(name!))
  after(rootScope.mychartDatatileLoaderTime, () => { vm.mychartLoading = false })
  // The timer above has to read the value first. Resetting it earlier would lose a time that was
  // set for this visit.
  rootScope.mychartDatatileLoaderTime = MYCHART_LOADTIME

  const titles: Record<string, Record<string, string> | undefined> = IFRAME_TITLE_LANGUAGE_MAPPING
  vm.title = rootScope.pageTitle = titles[commonUtils.getCurrentLanguageCode()]?.[tile.title] ?? tile.title
  vm.tileMode = tile.dataSubitem
  return vm
}
export type IframeCtrl = ReturnType<typeof IframeCtrl>
