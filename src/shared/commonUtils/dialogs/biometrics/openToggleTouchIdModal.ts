import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** Fulfilled when the member confirms that biometric sign-in goes on or off. */
export const openToggleTouchIdModal = (enabled: boolean, deviceAuthenticationType?: string): Promise<void> =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.touchIdToggleModal, controller: 'TouchIdToggleModalCtrl',
    resolve: { enabled, deviceAuthenticationType },
  }).result
