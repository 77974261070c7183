/*
 * Passes the list of portal doctors to a dialog opened through `asyncModal`, without waiting for
 * its outcome or returning it.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { PortalDoctorList } from '../../../records/portals'
import { asyncModal } from '../queue/asyncModal'

export function openUnsupportedPortalModal(portalDoctors: PortalDoctorList): void {
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.startPortalCredentialsFlowModal, controller: 'unsupportedPortalModalCtrl',
    resolve: { portalDoctors },
  })
}
