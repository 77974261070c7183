/*
 * Shows the seconds left until sign-out, updates them every second, and closes the dialog when
 * none are left.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { every } from '@/core/timers'

const { LOGOUT_COUNTDOWN, UNIT_SECOND } = OV_CONSTANTS.numericConstants

/** Counts down to `logoutTime`. Closing signs out, with true if the member chose to; dismissing keeps the session. */
export function UserTimeoutModalInstanceCtrl(
  _services: Services, { logoutTime, modalInstance }: { logoutTime: number, modalInstance: ModalInstance<boolean> },
) {
  // Read from the clock, so late ticks don't add time. Rounding up turns 1.2 seconds into 2, and 0
  // appears only once the time has come.
  const secondsLeft = () => Math.max(0, Math.ceil((logoutTime - Date.now()) / UNIT_SECOND))
  // The first number is capped at the length of the countdown.
  const vm = reactive({
    timeoutMessage: Math.min(secondsLeft(), LOGOUT_COUNTDOWN / UNIT_SECOND),
    okTimeoutModal: () => modalInstance.close(true),
    cancelTimeoutModal: () => modalInstance.dismiss(),
  })
  every(UNIT_SECOND, () => {
    vm.timeoutMessage = secondsLeft()
    if (!vm.timeoutMessage) modalInstance.close(false)
  })
  return vm
}
export type UserTimeoutModalInstanceCtrl = ReturnType<typeof UserTimeoutModalInstanceCtrl>
