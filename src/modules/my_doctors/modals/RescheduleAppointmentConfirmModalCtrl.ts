import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { rescheduling } from '../appointments/reschedule'
import type { Move } from '../appointments/reschedule'

const { templateUrls } = OV_CONSTANTS

/** Asks whether the patient's contact data are still right, then moves the appointment. */
export function RescheduleAppointmentConfirmModalCtrl(
  { mixPanelService, modalService }: Services, { modalInstance, move }: { move: Move, modalInstance: ModalInstance },
) {
  const { appointmentInfo: { id: appointmentId, physician }, time } = move
  const track = (event: string, properties?: Record<string, unknown>) =>
    mixPanelService.trackEvent(`Has your information changed - ${event}`, properties)
  const ways = rescheduling(move, modalInstance)

  const vm = reactive({
    appointment: move.appointmentInfo, moving: ways.moving,
    looksGood() {
      track('Clicked Looks Good', {
        provider_npi: physician?.npi, provider_speciality: physician?.speciality, slot: time.UTCSlot, appointmentId,
      })
      return ways.move()
    },
    editInformation() {
      track('Clicked Edit Information')
      modalInstance.close()
      modalService.open({
        templateUrl: templateUrls.editAppointmentModal, controller: 'EditAppointmentModalCtrl', resolve: { move },
      })
    },
  })
  return vm
}
export type RescheduleAppointmentConfirmModalCtrl = ReturnType<typeof RescheduleAppointmentConfirmModalCtrl>
