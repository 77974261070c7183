/*
 * Opens the date picker with the caller's data, or just loads its screen without opening it. Both
 * use the same template and controller name.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { loadScreen } from '@/core/screens'
import type { PickerData } from '../../../date_picker/date-picker-modal/DatePickerCtrl'

const { datePickerModal } = OV_CONSTANTS.templateUrls

export const getDatePickerModal = (data: PickerData) =>
  Orvia.services.modalService.open({ templateUrl: datePickerModal, controller: 'DatePickerCtrl', resolve: { data } })

export const fetchDatePickerModal = () => loadScreen(datePickerModal, 'DatePickerCtrl')
