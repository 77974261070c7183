import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { ModalInstance } from '@/shared/modal/modalService'

/** Too many wrong passwords. */
export function accountLockedCtrl(
  { commonUtils, loginFactory }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  return {
    resetPassword() {
      const { current, params } = router.globals
      void commonUtils.goToState('forgot_password', {}, current.name, plainParams(params))
      modalInstance.close()
    },
    getSupport() {
      loginFactory.liveChat()
      modalInstance.close()
    },
  }
}
export type accountLockedCtrl = ReturnType<typeof accountLockedCtrl>
