import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { Reschedule } from '@/shared/commonUtils/dialogs/appointments/openEditAppointmentConfirmationModal'
import type { ModalInstance } from '@/shared/modal/modalService'

/** What the member has chosen so far, of which free times are asked for. */
export interface SlotChoice {
  provider?: unknown
  visit_reason_code?: { location_id?: unknown, [field: string]: unknown } | null
  start_date?: unknown
  practice_location?: unknown
  return_count?: unknown
}

const { appointmentTypes } = OV_CONSTANTS

export function EditAppointmentConfirmationModalCtrl(
  { commonUtils }: Services, { modalInstance, ...reschedule }: Reschedule & { modalInstance: ModalInstance },
) {
  commonUtils.checkShowEmergencyBanner()
  const isUrgentCare = reschedule.appointmentInfo.appointment_type === appointmentTypes.urgentCare

  const vm = reactive({
    ...reschedule,
    appointmentTypes,
    isUrgentCare,
    loading: false,
    slotMainScreen: true,
    isLoadingScreen: (flag: boolean) => { vm.loading = flag },
    toggleSlotSelectionScreen: (flag: boolean) => { vm.slotMainScreen = flag },
    /** Urgent care has few enough to show all. */
    getSlotAtOnce: isUrgentCare,
    slotRequest: ({ visit_reason_code, ...choice }: SlotChoice) => isUrgentCare
      ? { solv: true, location_id: visit_reason_code?.location_id } : { visit_reason_code, ...choice },
    cancel: () => modalInstance.dismiss('cancel'),
  })
  return vm
}
export type EditAppointmentConfirmationModalCtrl = ReturnType<typeof EditAppointmentConfirmationModalCtrl>
