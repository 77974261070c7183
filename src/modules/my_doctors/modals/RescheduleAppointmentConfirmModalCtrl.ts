import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import type { ModalInstance } from '@/shared/modal/modalService'
import { failureOf } from '../appointments/changeAppointment'
import { reschedule } from '../appointments/reschedule'
import type { Move } from '../appointments/reschedule'

const { templateUrls } = OV_CONSTANTS

/** The new time is chosen. Is the patient still reached as before? */
export function RescheduleAppointmentConfirmModalCtrl(
  { mixPanelService, modalService }: Services, { modalInstance, move }: { move: Move, modalInstance: ModalInstance<void> },
) {
  const { appointmentInfo: { id: appointmentId, physician }, time } = move
  const track = (event: string, properties?: Record<string, unknown>) =>
    mixPanelService.trackEvent(`Has your information changed - ${event}`, properties)

  const vm = reactive({
    appointment: move.appointmentInfo, isBusy: false, apiError: undefined as Markup | undefined,
    async looksGood() {
      track('Clicked Looks Good', {
        provider_npi: physician?.npi, provider_speciality: physician?.speciality, slot: time.UTCSlot, appointmentId,
      })
      vm.apiError = undefined
      vm.isBusy = true
      try {
        await reschedule(move, modalInstance)
      } catch (error) {
        vm.apiError = failureOf(error, 'An error occurred while rescheduling appointment. Please contact us at [[email]].')
      }
      vm.isBusy = false
    },
    editInformation() {
      track('Clicked Edit Information')
      modalInstance.close()
      modalService.open({
        templateUrl: templateUrls.editAppointmentModal, controller: 'EditAppointmentModalCtrl', size: 'SIZE_414',
        windowClass: 'animate-bottom', resolve: { move },
      })
    },
  })
  return vm
}
export type RescheduleAppointmentConfirmModalCtrl = ReturnType<typeof RescheduleAppointmentConfirmModalCtrl>
