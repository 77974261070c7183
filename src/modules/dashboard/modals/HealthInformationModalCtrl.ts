import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'

/** Invites the member to sign for the release of their records. */
export function HealthInformationModalCtrl({ profileService }: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const vm = reactive({
    dontShowAgain: false,
    saving: sending(
      () => translateMarkup('An error occurred while updating your preference. Please contact us at [[email]].'), { mayRepeat: true }),
    accept: () => leave(() => {
      void openPage('client_authorization')
      modalInstance.close()
    }),
    close: () => leave(() => modalInstance.dismiss()),
  })

  /** With "Don't show this message again" the dialog stays open until that is saved. */
  function leave(goOn: () => void) {
    if (!vm.dontShowAgain) return goOn()
    void vm.saving.send(() => profileService.updateMemberPreferences({ modal_flags: { hide_health_information_modal: true } })
      .catch((error: unknown) => {
        // After a failure the next press just closes the dialog.
        vm.dontShowAgain = false
        throw error
      }), goOn)
  }
  return vm
}
export type HealthInformationModalCtrl = ReturnType<typeof HealthInformationModalCtrl>
