import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface RescheduledAppointment {
  appointment_type?: string
  physician?: { id?: number, user?: { profile_pic?: string, [field: string]: unknown } } | null
  practice_location?: unknown
  [field: string]: unknown
}
export interface Reschedule {
  practiceLocations: unknown[]
  appointmentInfo: RescheduledAppointment
  mixPanelParentEvent?: string
  slotsSectionContent?: unknown
  /** The page shows the new time. */
  updatePageCallback?: (...news: unknown[]) => void
}

/** Another time for an appointment. Dismissed with "cancel" when it stays as it is. */
export const openEditAppointmentConfirmationModal = (reschedule: Reschedule) =>
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.editAppointMentConfirmationModal,
    controller: 'EditAppointmentConfirmationModalCtrl', size: 'SIZE_414', windowClass: 'animate-bottom',
    resolve: { ...reschedule },
  })
