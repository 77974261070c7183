import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** The banner shows on the first screen that asks after sign-in, and on no later one. */
export function checkShowEmergencyBanner() {
  const { rootScope, services: { appStorage } } = Orvia
  if (!rootScope.showEmergencyBanner) return
  if (appStorage.get(OV_CONSTANTS.showEmergencyBanner) === true) appStorage.set(OV_CONSTANTS.showEmergencyBanner, false)
  else rootScope.showEmergencyBanner = false
}
