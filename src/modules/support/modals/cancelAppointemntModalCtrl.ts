/*
 * Drives the dialog that cancels one booked call. Removing sends the cancellation and closes the
 * dialog once that has succeeded; keeping dismisses it without a request. The screen that opened
 * the dialog tells the two apart by whether its result resolves or rejects.
 */
import { reactive } from 'vue'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { eventOf } from '../support_schedule_call/SupportScheduleCallCtrl'
import type { SupportAppointment } from '../supportService'

const EVENT = 'Are you sure you want to cancel your appointment?'

/** Asks before a booked call is canceled. */
export function cancelAppointemntModalCtrl(
  { mixPanelService, supportService }: Services,
  { appointment, modalInstance }: { appointment: SupportAppointment, modalInstance: ModalInstance },
) {
  // Where `isVelmont()` doesn't hold, the name carries the dialog's question: "Clicked Remove"
  // becomes "Support - Schedule a Call - Are you sure you want to cancel your appointment? -
  // Clicked Remove".
  const track = (event: string) => { mixPanelService.trackEvent(isVelmont() ? event : eventOf(`${EVENT} - ${event}`)) }
  const vm = reactive({
    canceling: sending(() => translate('Sorry, there was an error cancelling your appointment.')),
    time: Orvia.filters.toLocalTime(appointment.start, 'MM/DD hh:mm a'),
    remove() {
      track('Clicked Remove')
      void vm.canceling.send(() => supportService.cancelAppointment(appointment), () => modalInstance.close(), {
        success: translate('Your appointment has been canceled.'),
      })
    },
    keep() {
      track('Clicked Cancel')
      modalInstance.dismiss()
    },
  })
  return vm
}
export type cancelAppointemntModalCtrl = ReturnType<typeof cancelAppointemntModalCtrl>
