import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { AppointmentRecord } from '../../appointmentRecords'
import { failureOf } from '../../changeAppointment'

/** What the member wants to say about the reason for the visit. Closes with the saved text. */
export function EditAppointmentContextCtrl(
  { appointmentsService }: Services,
  { appointmentInfo, modalInstance }: { appointmentInfo: AppointmentRecord, modalInstance: ModalInstance<string> },
) {
  const vm = reactive({
    form: useForm(), text: appointmentInfo.appointment_context ?? '', apiError: undefined as Markup | undefined, save,
    cancel: () => modalInstance.dismiss(),
  })

  async function save() {
    vm.apiError = undefined
    try {
      await appointmentsService.updateAppointment(appointmentInfo.id, { appointment_context: vm.text })
      modalInstance.close(vm.text)
    } catch (error) {
      vm.apiError = failureOf(error,
        'An error occurred while adding additional information. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
    }
  }
  return vm
}
export type EditAppointmentContextCtrl = ReturnType<typeof EditAppointmentContextCtrl>
