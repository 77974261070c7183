import { Orvia } from '@/core/orvia'
import { fetchAreas } from '@/core/screens'

/** Whether the platform takes sign-ins and registrations now. When it can't be asked, the member may try. */
export async function passesFlowGate(): Promise<boolean> {
  const { commonUtils, dynamicSettingsService } = Orvia.services
  const settings = await dynamicSettingsService.anonymousDynamicSettings().catch(() => undefined)
  const flows = Object.entries(settings?.user_authentication_flow_enabled ?? {})
  const closed = flows.filter(([, isOpen]) => !isOpen).map(([name]) => name)
  if (closed.includes('covid_vaccine')) fetchAreas().then(() => commonUtils.openIDXoverCapacityModal(), () => {})
  return !closed.length
}
