import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'

/** Too many wrong passwords. */
export function accountLockedCtrl(
  { loginFactory }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  return {
    resetPassword() {
      void openPage('forgot_password')
      modalInstance.close()
    },
    getSupport() {
      loginFactory.liveChat()
      modalInstance.close()
    },
  }
}
export type accountLockedCtrl = ReturnType<typeof accountLockedCtrl>
