/*
 * Opens the rescheduling modal and hands the given details to its controller as separate resolved
 * values.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { BookingPlace } from '../../../book_appointment/bookAppointmentCtrl'
import type { AppointmentRecord } from '../../../records/appointmentRecords'

/**
 * The field names become the keys of the resolved values, so renaming one here also affects the
 * controller and template that read it.
 */
export interface Reschedule {
  practiceLocations: BookingPlace[]
  appointmentInfo: AppointmentRecord
  mixPanelParentEvent?: string
  slotsSectionContent?: { title: string, helperText?: string }
  updatePageCallback?: () => void
}

/** Moves an appointment to another time. Dismissed with "cancel" when it stays as it is. */
export const openEditAppointmentConfirmationModal = (reschedule: Reschedule) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.editAppointMentConfirmationModal, controller: 'EditAppointmentConfirmationModalCtrl',
    resolve: { ...reschedule },
  })
