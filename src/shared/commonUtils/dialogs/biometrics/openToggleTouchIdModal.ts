import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Fulfilled when the member confirms that biometric sign-in goes on or off. */
export const openToggleTouchIdModal = (enabled: boolean, deviceAuthenticationType?: string): Promise<void> =>
  Orvia.services.modalService.open<void>({
    templateUrl: OV_CONSTANTS.templateUrls.touchIdToggleModal, controller: 'TouchIdToggleModalCtrl', size: 'SIZE_414',
    windowClass: 'animate-bottom', resolve: { enabled, deviceAuthenticationType },
  }).result
