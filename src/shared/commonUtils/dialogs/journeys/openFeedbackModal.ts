/*
 * Opens the feedback dialog for a challenge at once, without waiting in the queue of `asyncModal`,
 * and gives the caller nothing back.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export function openFeedbackModal(challengeTitle: string, challengePoints: number, challengeId: number): void {
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.challengeFeedbackModal, controller: 'ChallengeFeedbackModalCtrl',
    resolve: { challengeTitle, challengePoints, challengeId },
  })
}
