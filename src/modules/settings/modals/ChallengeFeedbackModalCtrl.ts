import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sendQuietly } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'

interface Inputs { challengeTitle: string, challengePoints: number, challengeId: number, modalInstance: ModalInstance }
const RESPONSES = { like: 1, dislike: 2 } as const

export function ChallengeFeedbackModalCtrl({ challengeFeedbackService }: Services, inputs: Inputs) {
  const { challengeId, modalInstance, ...values } = inputs

  function answer(response: 1 | 2) {
    sendQuietly(challengeFeedbackService.submitFeedback({ response }, challengeId))
    modalInstance.dismiss()
  }

  return {
    title: Orvia.rootScope.memberPermissions?.points_permission
      ? translate('You completed [[challengeTitle]] for [[challengePoints]] points', values)
      : translate('You completed [[challengeTitle]]', values),
    like: () => answer(RESPONSES.like),
    dislike: () => answer(RESPONSES.dislike),
  }
}
export type ChallengeFeedbackModalCtrl = ReturnType<typeof ChallengeFeedbackModalCtrl>
