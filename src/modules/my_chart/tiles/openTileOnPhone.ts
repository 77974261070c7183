import { OV_CONSTANTS } from '@/core/constants'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { Orvia } from '@/core/orvia'
import { cookie } from './tileCookies'

/** Opens a portal page in front of the app: in the portal's own screens, or in a browser if those lack it. */
export async function openTileOnPhone(mode: string): Promise<void> {
  const { deviceService, mixPanelService, myChartUtils } = Orvia.services
  const { access_token, relationship_id, wpr_id } = Orvia.rootScope.externalServiceIdDict?.[OV_CONSTANTS.MYCHART] ?? {}
  if (!access_token || !wpr_id) return myChartUtils.openMyChartUnexpectedErrorModal(true)

  mixPanelService.trackEvent(`Go to MyChart ${mode.charAt(0).toUpperCase()}${mode.slice(1)} Page`)
  const language = await myChartUtils.getMyChartLanguage()
  // Holds off the sign-out for idling while the portal is open.
  Orvia.broadcast('usingSdk', true)
  try {
    if (OV_CONSTANTS.MYCHART_DATATILES_OPEN_INAPP.includes(mode)) {
      await openInBrowser(mode, language, access_token, relationship_id ?? '')
      Orvia.broadcast('usingSdk', false)
    } else {
      // Resolves once the portal shows. The phone doesn't report when it
      // closes, so the next touch of the app counts as the member's return.
      const { patientPortal } = await deviceService.ready
      await patientPortal.showMyChart({
        loginUserName: 'loginUserName', password: access_token, myChartTile: mode, selectedPatientId: wpr_id, language,
      })
    }
  } catch (error) {
    Orvia.broadcast('usingSdk', false)
    Orvia.services.commonUtils.captureException(error)
    await myChartUtils.openMyChartUnexpectedErrorModal(true)
  }
}

/** The browser gets the portal's cookies on a page of the app's own site, then goes on to the portal. */
async function openInBrowser(mode: string, language: string, token: string, relationshipId: string) {
  const { dynamicSettingsService, inAppBrowserService } = Orvia.services
  const { mychart } = await dynamicSettingsService.clientFeatures()
  const base = mychart?.data_tile_base_url
  const site = Orvia.rootScope.APP_URLS?.webapp_domain
  if (!base || !isSafeAddress(base) || !site) throw new Error('The patient portal has no safe address.')
  const tile = `${base}/inside.asp?mode=${mode}&lang=${language}`
  const code = [
    `document.cookie = ${JSON.stringify(`${cookie('ssotoken', token)}; path=/`)}`,
    `document.cookie = ${JSON.stringify(`${cookie('relationshipId', relationshipId)}; path=/`)}`,
    `location.href = ${JSON.stringify(tile)}`,
  ].join('; ')

  const view = inAppBrowserService.openInAppWindow(
    `${site}/#/mychart-mobile-init/`, '_blank', 'clearcache=yes,clearsessioncache=yes,cleardata=yes')!
  await new Promise((close, fail) => {
    const signIn = () => {
      view.removeEventListener('loadstop', signIn)
      view.executeScript({ code }).catch(fail)
    }
    view.addEventListener('loadstop', signIn)
    view.addEventListener('exit', close)
  })
}
