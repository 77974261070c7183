import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import { eventOf } from '../support_schedule_call/SupportScheduleCallCtrl'
import type { SupportAppointment } from '../supportService'

const HEADING = 'Are you sure you want to cancel your appointment?'

/** Asks before a booked call is given up. */
export function cancelAppointemntModalCtrl(
  { mixPanelService, supportService }: Services,
  { appointment, modalInstance }: { appointment: SupportAppointment, modalInstance: ModalInstance },
) {
  const track = (event: string) => { mixPanelService.trackEvent(eventOf(`${HEADING} - ${event}`)) }
  const vm = reactive({
    isLoading: false,
    errorMessage: '',
    time: moment(appointment.start).format('MM/DD hh:mm'),
    async remove() {
      track('Clicked Remove')
      vm.isLoading = true
      vm.errorMessage = ''
      try {
        await supportService.cancelAppointment(appointment)
        modalInstance.close()
      } catch { vm.errorMessage = translate('Sorry, there was an error cancelling your appointment.') }
      vm.isLoading = false
    },
    keep() {
      track('Clicked Cancel')
      modalInstance.dismiss()
    },
  })
  return vm
}
export type cancelAppointemntModalCtrl = ReturnType<typeof cancelAppointemntModalCtrl>
