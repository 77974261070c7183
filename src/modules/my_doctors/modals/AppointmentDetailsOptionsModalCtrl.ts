import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { FollowedAppointment } from '@/shared/records/appointmentRecords'
import { loadReschedule, openCancelDialog, openReschedule } from '../appointments/changeAppointment'
import { isUrgentCare } from '../appointments/shownAppointment'

interface Change {
  appointment: FollowedAppointment
  mixPanelParentEvent: string
  modalInstance: ModalInstance
}

export function AppointmentDetailsOptionsModalCtrl(
  { commonUtils }: Services, { appointment, mixPanelParentEvent, modalInstance }: Change,
) {
  const vm = reactive({
    rescheduling: sending(() => translate('Sorry, an error occurred while loading data.'), { isQuestion: true }),
    cancel() {
      modalInstance.close()
      openCancelDialog(appointment, isUrgentCare(appointment) ? 'urgentCare' : 'online', mixPanelParentEvent, { isVaccineFlow: false })
        .result.then(appointment.cancel, () => {})
    },
    reschedule() {
      commonUtils.updateMixpanelText('Appointments', 'Appointments - Upcoming - Reschedule appointment')
      const event = `${mixPanelParentEvent}Reschedule Appointment - `
      return vm.rescheduling.send(() => loadReschedule(appointment, event, appointment.move), (reschedule) => {
        modalInstance.close()
        openReschedule(reschedule)
      })
    },
  })
  return vm
}
export type AppointmentDetailsOptionsModalCtrl = ReturnType<typeof AppointmentDetailsOptionsModalCtrl>
