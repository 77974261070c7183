import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Fulfilled when the member accepts that everybody registered on the device can sign in. */
export const openTouchIdTermAndConditionModal = (): Promise<void> => Orvia.services.modalService.open<void>({
  templateUrl: OV_CONSTANTS.templateUrls.touchIDLoginTermsModal, controller: 'TouchIdTermsModalCtrl',
  windowClass: 'animate-bottom',
}).result
