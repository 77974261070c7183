import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** A value of `NOTIFY_MODAL_TEXT_TYPES`, or a boolean: true for `API_ERROR`, false for `ERROR`. */
export type TouchIdStatus = string | boolean

/** Says whether switching biometric sign-in on or off has worked. */
export const openNotificationTouchIDModal = (status: TouchIdStatus): Promise<void> =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.touchIdNotifyModal, controller: 'TouchIdNotifyModalCtrl', resolve: { status },
  }).result
