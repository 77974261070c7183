import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Opens the account switcher: the members that the signed-in person may act for, and their own account. */
export const openKfSwitcherModal = () => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.kfSwitcherModal, controller: 'kfSwitcherModalCtrl',
})
