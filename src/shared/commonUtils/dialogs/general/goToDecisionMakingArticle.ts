/*
 * Opens the article on decision making in a dialog and returns nothing.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

export function goToDecisionMakingArticle(): void {
  Orvia.services.modalService.open({ templateUrl: OV_CONSTANTS.templateUrls.decisionMakingArticle, size: 400 })
}
