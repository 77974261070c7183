import { Orvia } from '@/core/orvia'
import { openNpsModal } from './openNpsModal'

/** Asks for the member's opinion when one of the events calls for it. Answers whether it will. */
export async function getEligibleEventAndTriggerNpsModal(events: string[]): Promise<boolean> {
  const answer = await Orvia.services.npsService.getEligibleEvent({ events }).catch(() => undefined)
  if (!answer?.eligible_event_list) return false
  void openNpsModal()
  return true
}
