import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** What the app is for, for whoever doesn't know it yet. */
export const openOverview = () => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.applicationOverviewModal, controller: 'ApplicationOverviewCtrl',
  windowClass: 'animate-bottom overview-modal',
})
