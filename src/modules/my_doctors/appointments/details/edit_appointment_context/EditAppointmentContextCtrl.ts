import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { lookFirst } from '@/core/sending/overNewest'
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
  /** What may stand there without the member being asked: what they have seen or sent. */
  const known = new Set([appointmentInfo.appointment_context])
  const vm = reactive({
    text: appointmentInfo.appointment_context ?? '',
    saving: sending(unlessGone(() => translateMarkup(
      'An error occurred while adding additional information. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'))),
    save() {
      vm.track('Clicked Save Information')
      const appointment_context = vm.text
      return vm.saving.send(async () => {
        const { appointment_context: newest } = await lookFirst(() => appointmentsService.getAppointmentDetails(appointmentInfo.id))
        if (newest && newest !== appointment_context && !known.has(newest)) return newest
        known.add(appointment_context)
        await appointmentsService.updateAppointment(appointmentInfo.id, { appointment_context })
        return undefined
      }, (newest) => {
        if (!newest) return modalInstance.close(appointment_context)
        // Whoever saves again has read it.
        known.add(newest)
        vm.saving.failure = translate('This text was changed meanwhile. It now says: “[[text]]” Save again to replace it with yours.', { text: newest })
      }, { success: (newest) => newest ? undefined : translate('Changes saved') })
    },
    track: (event: string) => mixPanelService.trackEvent(`Additional information - ${event}`),
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type EditAppointmentContextCtrl = ReturnType<typeof EditAppointmentContextCtrl>
