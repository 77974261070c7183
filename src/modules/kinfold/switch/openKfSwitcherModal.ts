import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Opens the account switcher, with the signed-in person and the members whom they may act for. */
export const openKfSwitcherModal = () => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.kfSwitcherModal, controller: 'kfSwitcherModalCtrl',
})
