/*
 * Bundles the portal's dialogs, the handling of a return and the questions about the access token
 * into the service `myChartUtils`, which importing the module registers. The token functions share
 * one record, the portal's entry in `externalServiceIdDict` on the root scope.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { readKinfoldPermissions } from '@/core/guard/kinfoldPermissions'
import { Orvia } from '@/core/orvia'
import { openConnectMychartModal } from './connectDialog'
import {
  openMyChartDemographicErrorModal, openMyChartDisconnectModal, openMyChartNotConnectedErrorModal,
  openMyChartUnexpectedErrorModal,
} from './dialogs'
import { createMyChartMixPanelEvent } from './myChartEvent'
import { handleMyChartErrorRedirection } from './portalReturn'
import { getMyChartLanguage } from './requestAddress'

/**
 * Looked up at each call, because the dictionary may be missing at first and be replaced later.
 */
const link = () => Orvia.rootScope.externalServiceIdDict?.[OV_CONSTANTS.MYCHART]
const isMyChartConnected = () => !!link()?.access_token

/**
 * False also when there is no token or no expiry, so it doesn't prove a link; ask
 * `isMyChartConnected` for that.
 */
function isMyChartAccessTokenExpired() {
  const { access_token, access_token_expiry } = link() ?? {}
  if (!access_token || !access_token_expiry) return false
  // The expiry has no time zone, and the "Z" makes it UTC instead of the device's local time. The
  // buffer lets a token count as expired a little early.
  return new Date(`${access_token_expiry}Z`).getTime() < Date.now() + OV_CONSTANTS.MYCHART_TOKEN_BUFFER_TIME
}

async function refreshMyChartAccessToken() {
  try {
    const { access_token, access_token_expiry } = await Orvia.services.profileService.myChartRefreshAccessToken()
    // Changes the shared entry in place, so its other fields, such as `relationship_id`, stay.
    if (access_token) Object.assign(link() ?? {}, { access_token, access_token_expiry })
    return !!access_token
  } catch {
    return false
  }
}

/** Offers to connect the portal to members who are known there but not linked here. */
async function checkAuthenticationAndOpenMyChartConnectModal() {
  const { dynamicSettingsService, profileService } = Orvia.services
  const [, settings] = await Promise.all([
    profileService.getProfile(), dynamicSettingsService.memberDynamicSettings(),
    // The dialog needs the member's rights, which may still be loading after a switch.
    readKinfoldPermissions(),
  ])
  if (settings.is_mychart_integration_enabled && !isMyChartConnected() && link()?.relationship_id) {
    await openConnectMychartModal()
  }
}

export const myChartUtils = {
  openConnectMychartModal, openMyChartDisconnectModal, openMyChartNotConnectedErrorModal,
  openMyChartDemographicErrorModal, openMyChartUnexpectedErrorModal,
  handleMyChartErrorRedirection, checkAuthenticationAndOpenMyChartConnectModal,
  isMyChartConnected, isMyChartAccessTokenExpired, refreshMyChartAccessToken, getMyChartLanguage,
  createMyChartMixPanelEvent,
}

declare module '@/core/orvia' {
  interface Services { myChartUtils: typeof myChartUtils }
}
Orvia.service('myChartUtils', () => myChartUtils)
