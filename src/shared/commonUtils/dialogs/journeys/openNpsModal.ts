import { OV_CONSTANTS } from '@/core/constants'
import type { QuizDefinition } from '@/modules/health_journey/quiz_base/quiz'
import { asyncModal } from '../queue/asyncModal'

/** The survey on the app comes when nothing else is open. Without its questions it asks for them itself. */
export function openNpsModal(quizData?: QuizDefinition) {
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.npsModal, controller: 'JourneyQuizCtrl',
    resolve: { quizName: OV_CONSTANTS.params.npsSurvey, quizData },
  })
}
