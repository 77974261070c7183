import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { InsuranceSelection } from '../../../add_insurance/insuranceSelection'

export interface InsuranceChoice {
  insurances: InsuranceSelection[]
  selectedInsurances?: InsuranceSelection[] | null
  /** Stands before the names of events; without it the screen that is shown does. */
  mixPanelParentEvent?: string
  singleInsurance?: boolean
  /** Offers to clear what was chosen. */
  clearOptions?: { show?: boolean, action?: () => void }
}

/** Closed with the chosen insurances, or with nothing when they were cleared. */
export const openInsuranceModal = (choice: InsuranceChoice) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.addInsuranceModal, controller: 'AddInsuranceModalCtrl', resolve: { choice },
  })
