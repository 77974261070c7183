/*
 * Chooses what the error dialog shows from the kind of error, the session and the edition, and
 * handles its buttons. Each button closes the dialog, whether or not it also starts something
 * else.
 */
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { supportAddress } from '@/core/texts/texts'
import { goToNewPassword } from '@/modules/login/account_links/goToLogin'
import type { ShownError } from '@/shared/commonUtils/dialogs/failures/openErrorModal'

type Inputs = ShownError & { modalInstance: ModalInstance }

export function ErrorModalCtrl({ appStorage, loginFactory }: Services, inputs: Inputs) {
  const { connectionError, apiError, passwordResetError, errorText, errorTextWithRefresh, modalInstance } = inputs
  const loggedIn = !!appStorage.get('auth_token')

  // A text alone gets the OK button, and with errorTextWithRefresh the refresh button instead.
  // Without a text, members who are logged out get the refresh button unless the error is about a
  // password reset, and logged-in members get neither.
  return {
    connectionError, apiError, passwordResetError, errorText,
    showRefresh: errorTextWithRefresh || (!loggedIn && !errorText && !passwordResetError),
    showOk: !!errorText && !errorTextWithRefresh,
    showSupport: !connectionError && !errorTextWithRefresh && !isVelmont(),
    supportEmail: Orvia.rootScope.liveChatDisabled ? supportAddress() : undefined,
    ok: () => modalInstance.close(),
    resetPassword() {
      goToNewPassword()
      modalInstance.close()
    },
    reloadState() {
      void router.stateService.reload()
      modalInstance.close()
    },
    callSupport() {
      modalInstance.close()
      loginFactory.liveChat()
    },
  }
}
export type ErrorModalCtrl = ReturnType<typeof ErrorModalCtrl>
