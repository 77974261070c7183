/*
 * Gives the dialog for a locked account its two ways out, a new password or the live chat, and
 * closes it after either.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { goToNewPassword } from '../account_links/goToLogin'

export function accountLockedCtrl(
  { loginFactory }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  return {
    resetPassword() {
      goToNewPassword()
      modalInstance.close()
    },
    getSupport() {
      loginFactory.liveChat()
      modalInstance.close()
    },
  }
}
export type accountLockedCtrl = ReturnType<typeof accountLockedCtrl>
