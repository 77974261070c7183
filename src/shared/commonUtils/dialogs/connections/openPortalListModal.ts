import { OV_CONSTANTS } from '@/core/constants'
import type { PortalDoctorList } from '../../../records/portals'
import { asyncModal } from '../queue/asyncModal'

/** The portals that hold records of the member, with what each needs. */
export function openPortalListModal(portalDoctors: PortalDoctorList): void {
  void asyncModal({
    templateUrl: OV_CONSTANTS.templateUrls.foundDoctorsModal, controller: 'FoundDoctorsModalCtrl', resolve: { portalDoctors },
  })
}
