import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import type { WayfindingError } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { within } from '@/core/timers'

/** Maps of the client's buildings, which know where the phone is. Browsers have none. */
export async function buildingMaps() {
  const { deviceService } = Orvia.services
  return deviceService.isMobileApp ? (await deviceService.ready).wayfinding : undefined
}

/** Nothing when the maps don't tell in time: some never do while the phone asks whether they may know where it is. */
export const inTime = <Answer>(answer?: Promise<Answer>) => within(OV_CONSTANTS.GEOLOCATION_TIMEOUT, answer)

/** The maps and the platform name campuses alike, one of them perhaps by numbers. */
export const isSameSite = (site?: string | null, other?: string | null) => !!site && isSameId(site, other)

/** For what fails while the maps are in front, or before a screen has a place for it: the maps have their own words. */
export function tellFailure(failed: unknown, canRefresh = false) {
  const { error, status } = failed as Partial<WayfindingError & ApiError>
  Orvia.services.commonUtils.openErrorModal(!error && !status, !error && !!status, false, error, canRefresh, status)
}
