import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** For too many requests. With "timer" it can't be closed before its countdown is over. */
export const throttleModal = (typeOfModal?: 'timer') => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.throttleRequestsModal, controller: 'ThrottleRequestsModalCtrl',
  backdrop: typeOfModal === 'timer' ? 'static' : true, keyboard: typeOfModal !== 'timer', resolve: { options: { typeOfModal } },
})
