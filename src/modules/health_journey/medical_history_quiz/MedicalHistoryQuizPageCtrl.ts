import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { readWayBack } from '@/core/wayBack'
import { useMedicalHistory } from './useMedicalHistory'

export function MedicalHistoryQuizPageCtrl(_: Services, { params }: ScreenInputs) {
  const leave = (replace = false) => void leadBack('health_assessments', {}, { replace })
  const quiz = useMedicalHistory({
    isEdit: !!params.isEdit || readWayBack().back === OV_CONSTANTS.SCREEN_VIEWS.challengeDetails,
    canChange: mayChange('healthSurvey'), onSaved: () => leave(true),
  })
  return {
    quiz,
    goBack() {
      if (quiz.screen === 'answers' || (quiz.screen === 'questions' && quiz.step === 1)) leave()
      else quiz.changeQuestion(false)
    },
  }
}
export type MedicalHistoryQuizPageCtrl = ReturnType<typeof MedicalHistoryQuizPageCtrl>
