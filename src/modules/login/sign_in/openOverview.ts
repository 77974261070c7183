/*
 * Opens the application overview dialog and hands the opened modal back to the caller.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

export const openOverview = () => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.applicationOverviewModal, controller: 'ApplicationOverviewCtrl',
  windowClass: 'animate-bottom overview-modal',
})
