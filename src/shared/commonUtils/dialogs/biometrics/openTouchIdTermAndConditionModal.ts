import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** Fulfilled when the member accepts that everybody registered on the device can sign in. */
export const openTouchIdTermAndConditionModal = (): Promise<void> => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.touchIDLoginTermsModal, controller: 'TouchIdTermsModalCtrl',
}).result
