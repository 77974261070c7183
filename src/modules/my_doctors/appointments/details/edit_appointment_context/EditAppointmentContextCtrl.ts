import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { lookFirst, OUTDATED, outdated } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'
import { goneText, unlessGone } from '../../changeAppointment'
import { isCanceled } from '../../shownAppointment'

/** Edits the member's additional information for a visit. Closes with the saved text. */
export function EditAppointmentContextCtrl(
  { appointmentsService, mixPanelService }: Services,
  { appointmentInfo, modalInstance }: { appointmentInfo: AppointmentRecord, modalInstance: ModalInstance<string> },
) {
  /** Texts that the member has seen or sent, which may be replaced without asking. */
  const known = new Set([appointmentInfo.appointment_context])
  const failure = unlessGone(() => translateMarkup(
    'An error occurred while adding additional information. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'))
  const vm = reactive({
    text: appointmentInfo.appointment_context ?? '',
    saving: sending((error) => error.status === OUTDATED ? error.message : failure(error)),
    save() {
      vm.track('Clicked Save Information')
      const appointment_context = vm.text
      return vm.saving.send(async () => {
        const visit = await lookFirst(() => appointmentsService.getAppointmentDetails(appointmentInfo.id))
        if (isCanceled(visit)) throw outdated(goneText())
        const newest = visit.appointment_context
        if (newest && newest !== appointment_context && !known.has(newest)) {
          // The failure shows the newest text, so the next "Save" may replace it.
          known.add(newest)
          throw outdated(translate(
            'Your additional information has changed since you opened it. It now says: “[[text]]”. To replace it with yours, save again.', { text: newest }))
        }
        known.add(appointment_context)
        await appointmentsService.updateAppointment(appointmentInfo.id, { appointment_context })
      }, () => modalInstance.close(appointment_context), { success: translate('Changes saved') })
    },
    track: (event: string) => mixPanelService.trackEvent(`Additional information - ${event}`),
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type EditAppointmentContextCtrl = ReturnType<typeof EditAppointmentContextCtrl>
