import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { bookAppointmentCtrl } from '@/shared/book_appointment/bookAppointmentCtrl'
import type { Reschedule } from '@/shared/commonUtils/dialogs/appointments/openEditAppointmentConfirmationModal'
import type { Move } from '../appointments/reschedule'
import { isUrgentCare } from '../appointments/shownAppointment'

const { templateUrls } = OV_CONSTANTS

/** Dialog to choose another time for an appointment. */
export function EditAppointmentConfirmationModalCtrl(
  { commonUtils, mixPanelService, modalService }: Services, { modalInstance, ...reschedule }: Reschedule & { modalInstance: ModalInstance },
) {
  const { appointmentInfo, mixPanelParentEvent = '', practiceLocations, slotsSectionContent } = reschedule
  if (!isUrgentCare(appointmentInfo)) commonUtils.checkShowEmergencyBanner()
  const { physician, practice_location, visit_reason_code, visit_reason_text } = appointmentInfo
  const placeWith = (wanted?: number) => practiceLocations.find(({ id }) => id != null && isSameId(id, wanted))
  const place = placeWith(practice_location?.practice_location_id) ?? placeWith(practice_location?.id)

  const vm = reactive({
    appointment: appointmentInfo, isUrgentCare: isUrgentCare(appointmentInfo),
    picker: bookAppointmentCtrl({
      providerId: physician?.id,
      provider: {
        name: physician?.user?.full_name, npi: physician?.npi, phone: practice_location?.phone || practice_location?.practice_phone,
      },
      place, places: practiceLocations, reason: { text: visit_reason_text, code: visit_reason_code },
      isUrgentCare: isUrgentCare(appointmentInfo), mixPanelParentEvent, ...slotsSectionContent,
    }),
    update() {
      mixPanelService.trackEvent('Clicked Update appointment')
      modalInstance.close()
      const move: Move = { ...reschedule, time: vm.picker.time! }
      modalService.open({
        templateUrl: templateUrls.rescheduledAppointmentConfirmModal, controller: 'RescheduleAppointmentConfirmModalCtrl',
        resolve: { move },
      })
    },
    cancel() {
      mixPanelService.trackEvent('Clicked Cancel')
      modalInstance.dismiss('cancel')
    },
  })
  return vm
}
export type EditAppointmentConfirmationModalCtrl = ReturnType<typeof EditAppointmentConfirmationModalCtrl>
