import { OV_CONSTANTS } from '@/core/constants'
import type { Given } from '@/core/modal/modalService'
import { asyncModal } from '../queue/asyncModal'

/** The survey on the app comes when nothing else is open. Without its questions it asks for them itself. */
export function openNpsModal(quizData?: Given<'JourneyQuizCtrl'>['quizData']) {
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.npsModal, controller: 'JourneyQuizCtrl',
    resolve: { quizName: OV_CONSTANTS.params.npsSurvey, quizData },
  })
}
