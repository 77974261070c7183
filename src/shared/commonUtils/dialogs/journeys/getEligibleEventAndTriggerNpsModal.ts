import { Orvia } from '@/core/orvia'
import { openNpsModal } from './openNpsModal'

/** Opens the survey on the app (NPS) if one of the events calls for it, and returns whether it does. */
export async function getEligibleEventAndTriggerNpsModal(events: string[]): Promise<boolean> {
  const answer = await Orvia.services.npsService.getEligibleEvent({ events }).catch(() => undefined)
  if (!answer?.eligible_event_list) return false
  void openNpsModal()
  return true
}
