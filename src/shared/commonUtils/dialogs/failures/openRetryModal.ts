import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** Closed when the member wants to try again. */
export const openRetryModal = () => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.ui_statics.templateUrls.retryModal,
})
