import { Orvia } from '@/core/orvia'
import { fetchAreas } from '@/core/screens'

/** Whether the platform takes sign-ins and registrations now. If that can't be checked, the member may try. */
export async function passesFlowGate(): Promise<boolean> {
  const { commonUtils, dynamicSettingsService } = Orvia.services
  const settings = await dynamicSettingsService.anonymousDynamicSettings().catch(() => undefined)
  const isOpen = !Object.values(settings?.user_authentication_flow_enabled ?? {}).includes(false)
  if (!isOpen) {
    // Clear the cache, so that the next try checks the platform again.
    dynamicSettingsService.clearAnonymousSettingsCache()
    fetchAreas().then(() => commonUtils.openIDXoverCapacityModal(), () => {})
  }
  return isOpen
}
