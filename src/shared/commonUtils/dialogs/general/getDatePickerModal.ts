import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Answers with the picked date. `data` holds `datePickerOptions` and `date`, and may hold the mask and format. */
export const getDatePickerModal = <PickedDate = Date>(data: Record<string, unknown>) =>
  Orvia.services.modalService.open<PickedDate>({
    templateUrl: OV_CONSTANTS.templateUrls.datePickerModal, controller: 'DatePickerCtrl', windowClass: 'animate-bottom',
    resolve: { data },
  })
