import { OV_CONSTANTS } from '@/core/constants'
import type { PortalDoctorList } from '@/modules/my_doctors/portals'
import { asyncModal } from '../queue/asyncModal'

export function openUnsupportedPortalModal(portalDoctors: PortalDoctorList): void {
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.startPortalCredentialsFlowModal, controller: 'unsupportedPortalModalCtrl',
    resolve: { portalDoctors },
  })
}
