import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** Keeps the emergency banner on the first screen after sign-in only. */
export function checkShowEmergencyBanner() {
  const { rootScope, services: { appStorage } } = Orvia
  if (!rootScope.showEmergencyBanner) return
  if (appStorage.get(OV_CONSTANTS.showEmergencyBanner) === true) appStorage.set(OV_CONSTANTS.showEmergencyBanner, false)
  else rootScope.showEmergencyBanner = false
}
