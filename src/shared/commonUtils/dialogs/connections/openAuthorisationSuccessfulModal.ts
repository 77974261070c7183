import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface NextStep {
  title: string
  img: string
  action: () => void
  /** A tab's name with the value `true`: the step shows under this tab. */
  [tab: string]: unknown
}
export interface SuccessfulAuthorisation { nextStepHeading: string, nextSteps: NextStep[], currentTab: string }

export function openAuthorisationSuccessfulModal(
  nextStepHeading: string, nextSteps: NextStep[], currentTab: string,
): void {
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.authorizationSuccessfulModal, windowClass: 'modal-center-vertical',
    resolve: { nextStepHeading, nextSteps, currentTab },
  })
}
