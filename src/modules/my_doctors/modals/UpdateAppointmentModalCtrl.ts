import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'

interface Moved { appointment: AppointmentRecord, new_appointment_id: number, modalInstance: ModalInstance }

const { APP_ROUTES: { APPOINTMENTS: { DETAIL, DETAIL_USING_APPOINTMENT_NUMBER, UPCOMING_LIST } } } = OV_CONSTANTS

export function UpdateAppointmentModalCtrl(
  _: Services, { appointment, modalInstance, new_appointment_id: appointmentId }: Moved,
) {
  return {
    appointment,
    goToAppointmentDetail() {
      modalInstance.dismiss()
      // Replace the page of the old appointment in the history.
      const replace = [DETAIL, DETAIL_USING_APPOINTMENT_NUMBER].some((page) => page === router.globals.current.name)
      void openPage(DETAIL, { appointmentId }, { wayBack: { back: UPCOMING_LIST }, reload: true, replace })
    },
  }
}
export type UpdateAppointmentModalCtrl = ReturnType<typeof UpdateAppointmentModalCtrl>
