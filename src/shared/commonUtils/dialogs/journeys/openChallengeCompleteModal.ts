import { OV_CONSTANTS } from '@/core/constants'
import type { Given, ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { asyncModal } from '../queue/asyncModal'

/**
 * Closed with the journey's id when the member wants the next challenge. After the very first challenge an explainer
 * opens instead. The dialog opens unasked, so Escape doesn't close it: the key may be meant for something else.
 */
export async function openChallengeCompleteModal(
  challenges: Given<'ChallengeCompleteModalCtrl'>['challenges'], journeyId: number,
): Promise<ModalInstance<number | undefined>> {
  const explainer = await Orvia.services.journeyService.openChallengeExplainerModal(journeyId)
  return explainer ?? asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.challengeCompleteModal, controller: 'ChallengeCompleteModalCtrl',
    size: 'SIZE_350', windowClass: 'zindex-top', backdrop: 'static', keyboard: false, resolve: { journeyId, challenges },
  })
}
