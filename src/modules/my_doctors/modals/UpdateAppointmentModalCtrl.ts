import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'

interface Moved { appointment: AppointmentRecord, new_appointment_id: number, modalInstance: ModalInstance }

const { APP_ROUTES: { APPOINTMENTS: { DETAIL, UPCOMING_LIST } } } = OV_CONSTANTS

export function UpdateAppointmentModalCtrl(
  _: Services, { appointment, modalInstance, new_appointment_id: appointmentId }: Moved,
) {
  return {
    appointment,
    goToAppointmentDetail() {
      modalInstance.dismiss()
      void openPage(DETAIL, { appointmentId }, { wayBack: { back: UPCOMING_LIST }, reload: true })
    },
  }
}
export type UpdateAppointmentModalCtrl = ReturnType<typeof UpdateAppointmentModalCtrl>
