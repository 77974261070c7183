/*
 * Backs a dialog that asks the member to try again, either at once or, with the "timer" type,
 * after a countdown that also resets the count of busy answers.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { every } from '@/core/timers'

interface Inputs { options: { typeOfModal?: 'timer' }, modalInstance: ModalInstance }

export function ThrottleRequestsModalCtrl({ throttle }: Services, { options, modalInstance }: Inputs) {
  const hasTimer = options.typeOfModal === 'timer'
  const vm = reactive({
    hasTimer,
    isWaiting: hasTimer,
    counter: Orvia.rootScope.recovery_timeout ?? 60,
    tryAgain: () => modalInstance.dismiss(),
  })

  const stop = hasTimer ? every(OV_CONSTANTS.numericConstants.UNIT_SECOND, countDown) : undefined
  function countDown() {
    // From 60, sixty calls bring the counter to 0. The next call stops the timer and ends the
    // waiting.
    if (vm.counter > 0) return void vm.counter--
    stop!()
    vm.isWaiting = false
    throttle.forgetServerBusyCount()
  }
  return vm
}
export type ThrottleRequestsModalCtrl = ReturnType<typeof ThrottleRequestsModalCtrl>
