import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Closed when the member wants to hear once the portal can be connected, dismissed when not. */
export const openUnsupportedOrUnknownPortalModal = (id: number, isPractice?: boolean) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.unsupportedPortalModal, controller: 'UnsupportedOrUnknownPortalModalCtrl',
    resolve: { id, isPractice },
  })
