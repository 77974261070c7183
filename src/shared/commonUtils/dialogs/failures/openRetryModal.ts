import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Closed when the member wants to try again. */
export const openRetryModal = () => Orvia.services.modalService.open<void>({
  templateUrl: OV_CONSTANTS.ui_statics.templateUrls.retryModal, size: 'SIZE_414', windowClass: 'animate-bottom',
})
