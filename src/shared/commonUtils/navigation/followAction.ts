import { latestTarget } from '@/core/guard/wantedPage'
import { openAddress } from '@/core/native/openAddress'
import { openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { getQueryStringParams } from './queryString'

/** Opens what a button of the platform leads to: a page outside, or a screen of the app. */
export async function followAction(url: string, isInternal?: boolean, inSystemView?: boolean) {
  if (!isInternal) return void openAddress(url, undefined, inSystemView)
  const { tileState } = getQueryStringParams(url.split('?')[1])
  const from = latestTarget
  const standIn = tileState ? await standInOf(tileState) : undefined
  // The member may have gone elsewhere meanwhile.
  if (latestTarget !== from) return
  // Prefer the outside page: the app's own would only say that this part of the portal is missing.
  if (!openAddress(standIn, undefined, inSystemView)) openPath(url)
}

/** Address of an outside page for a part of the patient portal that the member doesn't have. */
async function standInOf(tile: string) {
  const { rootScope, services: { dynamicSettingsService, profileService } } = Orvia
  const [settings] = await Promise.all([
    dynamicSettingsService.memberDynamicSettings().catch(() => undefined), profileService.getProfile().catch(() => undefined),
  ])
  return rootScope.mychartAllowedDataTiles?.[tile] ? undefined : settings?.mychart_programs_resources_redirection_mapping?.[tile]
}
