import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import type { PickerData } from '../../../date_picker/date-picker-modal/DatePickerCtrl'

/** Answers with the picked date. */
export const getDatePickerModal = (data: PickerData) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.datePickerModal, controller: 'DatePickerCtrl', resolve: { data },
  })
