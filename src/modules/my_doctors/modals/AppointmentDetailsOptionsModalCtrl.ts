import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { FollowedAppointment } from '../appointments/appointmentRecords'
import { openCancelDialog, openReschedule } from '../appointments/changeAppointment'
import { isUrgentCare } from '../appointments/shownAppointment'

interface Change {
  appointment: FollowedAppointment
  mixPanelParentEvent: string
  modalInstance: ModalInstance<void>
}

/** Another time, or none. */
export function AppointmentDetailsOptionsModalCtrl(
  { commonUtils }: Services, { appointment, mixPanelParentEvent, modalInstance }: Change,
) {
  return {
    cancel() {
      modalInstance.close()
      openCancelDialog(appointment, isUrgentCare(appointment) ? 'urgentCare' : 'online', mixPanelParentEvent)
        .result.then(appointment.cancel, () => {})
    },
    async reschedule() {
      commonUtils.updateMixpanelText('Appointments', 'Appointments - Upcoming - Reschedule appointment')
      modalInstance.close()
      // This dialog is gone by then, so a failure has to speak for itself.
      await openReschedule(appointment, mixPanelParentEvent, appointment.move).catch(({ status }: ApiError) =>
        commonUtils.openErrorModal(false, false, false, translate('Sorry, an error occurred while loading data.'), false, status))
    },
  }
}
export type AppointmentDetailsOptionsModalCtrl = ReturnType<typeof AppointmentDetailsOptionsModalCtrl>
