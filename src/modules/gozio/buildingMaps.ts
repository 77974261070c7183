import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import type { WayfindingError } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { within } from '@/core/timers'

/** The phone's indoor maps, which also locate the phone. Browsers have none. */
export async function buildingMaps() {
  const { deviceService } = Orvia.services
  return deviceService.isMobileApp ? (await deviceService.ready).wayfinding : undefined
}

/** Resolves with `undefined` after a timeout: some maps never answer while the phone asks for the location permission. */
export const inTime = <Answer>(answer?: Promise<Answer>) => within(OV_CONSTANTS.GEOLOCATION_TIMEOUT, answer)

/** The maps and the platform use the same campus ids, but one may send them as numbers. */
export const isSameSite = (site?: string | null, other?: string | null) => !!site && isSameId(site, other)

/** Shows a failure in a dialog. Errors of the maps bring their own text. */
export function tellFailure(failed: unknown, canRefresh = false) {
  const { error, status } = failed as Partial<WayfindingError & ApiError>
  Orvia.services.commonUtils.openErrorModal(!error && !status, !error && !!status, false, error, canRefresh, status)
}
