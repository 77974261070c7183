/*
 * Checks in turn whether a portal page was asked for, whether the member may see it and whether
 * they are signed in, and only then opens it. Each failed check ends the opening: with a way back,
 * a notice or an offer to connect. On a phone the page opens apart from this screen, which then
 * goes back.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import { openTileOnPhone } from './tiles/openTileOnPhone'

const { CONNECT_MYCHART_MODAL_TEXT, LANDING_PAGE, MYCHART_DATATILE_STATE, TOASTS_TYPES } = OV_CONSTANTS

/** Opens any page of the patient portal, if the member may see it and is signed in there. */
export function MyChartCtrl({ dynamicSettingsService, myChartUtils, profileService }: Services, { params }: ScreenInputs) {
  const { iframeKey, myChartError, tileState } = params as Record<string, string | undefined>
  const here = whileHere()
  const goBack = () => void leadBack(LANDING_PAGE, {}, { replace: true })

  async function open() {
    // Without a page and its key there is nothing to open, and after a portal error another
    // attempt is not made.
    if (myChartError || !tileState || !iframeKey) return goBack()
    await here(Promise.all([profileService.getProfile(), dynamicSettingsService.clientFeatures()]))
    // Only an explicit `true` admits the member, so permissions that are missing altogether refuse
    // as well.
    if (Orvia.rootScope.mychartAllowedDataTiles?.[tileState] !== true) return refuse()
    // Connecting is offered only to those who may change doctors; others get the notice.
    if (!await here(isSignedIn())) return mayChange('doctors') ? offerConnection() : refuse()
    if (!Orvia.rootScope.IS_MOBILE) return leadOn(tileState, { iframeKey, referer: MYCHART_DATATILE_STATE })
    void openTileOnPhone(tileState)
    goBack()
  }

  /** Refuses members who followed a link to a page that they may not see. */
  function refuse() {
    Orvia.rootScope.notification.next({
      type: TOASTS_TYPES.alert, heading: translate('This page isn’t available'), body: translate('Your account has no access to this part of the patient portal.'),
    })
    goBack()
  }

  // An expired token is refreshed first, and a refresh that yields nothing counts as not signed
  // in.
  const isSignedIn = async () => myChartUtils.isMyChartConnected()
    && (!myChartUtils.isMyChartAccessTokenExpired() || await myChartUtils.refreshMyChartAccessToken())

  function offerConnection() {
    // The modal gets the way back along, or the landing page if there is none.
    const way = readWayBack()
    return myChartUtils.openConnectMychartModal({ state: way.back ?? LANDING_PAGE, stateParams: way }, undefined, CONNECT_MYCHART_MODAL_TEXT.OPEN_DATATILE)
  }

  return reactive({ opening: loading(open), goBack })
}
export type MyChartCtrl = ReturnType<typeof MyChartCtrl>
