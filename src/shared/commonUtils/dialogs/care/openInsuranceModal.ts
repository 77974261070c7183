import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { InsuranceSelection } from '../../../add_insurance/insuranceSelection'

export interface InsuranceChoice {
  insurances: InsuranceSelection[]
  selectedInsurances?: InsuranceSelection[] | null
  /** Prefix of analytics events; by default it names the current screen. */
  mixPanelParentEvent?: string
  singleInsurance?: boolean
  clearOptions?: { show?: boolean, action?: () => void }
}

/** Closed with the chosen insurances, or with nothing when they were cleared. */
export const openInsuranceModal = (choice: InsuranceChoice) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.addInsuranceModal, controller: 'AddInsuranceModalCtrl', resolve: { choice },
  })
