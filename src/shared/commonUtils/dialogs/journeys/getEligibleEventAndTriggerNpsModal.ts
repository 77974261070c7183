import { areaService } from '@/core/areaService'
import { OV_CONSTANTS } from '@/core/constants'
import { asyncModal } from '../queue/asyncModal'

/** Asks for the member's opinion when one of the events calls for it. Answers whether it will. */
export async function getEligibleEventAndTriggerNpsModal(events: string[]): Promise<boolean> {
  const answer = await areaService('npsService')?.getEligibleEvent({ events }).catch(() => undefined)
  if (!answer?.eligible_event_list) return false
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.npsModal, controller: 'JourneyQuizCtrl', size: 'SIZE_414',
    windowClass: 'animate-bottom', resolve: { quizName: OV_CONSTANTS.params.npsSurvey, quizData: undefined },
  })
  return true
}
