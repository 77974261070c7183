import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { useMedicalHistory } from './useMedicalHistory'

export function MedicalHistoryQuizPageCtrl({ commonUtils }: Services, { params }: ScreenInputs) {
  const leave = () => { void commonUtils.goBackToState(params.params, 'health_assessments') }
  const quiz = useMedicalHistory({
    isEdit: !!params.isEdit || commonUtils.decodeParams(params.params).back === OV_CONSTANTS.SCREEN_VIEWS.challengeDetails,
    canChange: mayChange('healthSurvey'), onSaved: leave,
  })
  return {
    quiz,
    goBack() {
      if (quiz.screen === 'questions' && quiz.step > 1) void quiz.changeQuestion(false)
      else leave()
    },
  }
}
export type MedicalHistoryQuizPageCtrl = ReturnType<typeof MedicalHistoryQuizPageCtrl>
