import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'
import { unlessGone } from '../../changeAppointment'

/** What the member wants to say about the reason for the visit. Closes with the saved text. */
export function EditAppointmentContextCtrl(
  { appointmentsService, mixPanelService }: Services,
  { appointmentInfo, modalInstance }: { appointmentInfo: AppointmentRecord, modalInstance: ModalInstance<string> },
) {
  const vm = reactive({
    text: appointmentInfo.appointment_context ?? '',
    saving: sending(unlessGone(() => translateMarkup(
      'An error occurred while adding additional information. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'))),
    save() {
      vm.track('Clicked Save Information')
      const appointment_context = vm.text
      return vm.saving.send(() => appointmentsService.updateAppointment(appointmentInfo.id, { appointment_context }),
        () => modalInstance.close(appointment_context), { success: translate('Changes saved') })
    },
    track: (event: string) => mixPanelService.trackEvent(`Additional information - ${event}`),
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type EditAppointmentContextCtrl = ReturnType<typeof EditAppointmentContextCtrl>
