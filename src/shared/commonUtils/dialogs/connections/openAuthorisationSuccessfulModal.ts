/*
 * Opens the dialog that follows a successful authorization, with the next steps to offer on the
 * current tab.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface NextStep {
  title: string
  img: string
  action: () => void
  /** True for each value of `currentTab` with which the step shows. */
  [tab: string]: unknown
}
/**
 * With `currentTab` 'labs', a step shows if its `labs` is true. A tab can't be named `title`,
 * `img` or `action`, which steps already use.
 */
export interface SuccessfulAuthorisation { nextStepHeading: string, nextSteps: NextStep[], currentTab: string }

export function openAuthorisationSuccessfulModal(
  nextStepHeading: string, nextSteps: NextStep[], currentTab: string,
): void {
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.authorizationSuccessfulModal, windowClass: 'modal-center-vertical',
    resolve: { nextStepHeading, nextSteps, currentTab },
  })
}
