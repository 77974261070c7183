import { reactive } from 'vue'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import type { ModalInstance } from '@/shared/modal/modalService'

/** Invites the member to sign for the release of their records. */
export function HealthInformationModalCtrl(
  { commonUtils, profileService }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  const vm = reactive({
    dontShowAgain: false,
    ajaxLoading: false,
    apiError: undefined as Markup | undefined,
    accept: () => leave(() => {
      void openPage('client_authorization')
      modalInstance.close()
    }),
    close: () => leave(() => modalInstance.dismiss()),
  })

  /** Whoever doesn't want to see the dialog again keeps it until that is saved. */
  async function leave(goOn: () => void) {
    if (vm.ajaxLoading) return
    if (!vm.dontShowAgain || await savePreference()) goOn()
  }

  async function savePreference() {
    vm.ajaxLoading = true
    vm.apiError = undefined
    try {
      await profileService.updateMemberPreferences({ modal_flags: { hide_health_information_modal: true } })
      return true
    } catch (error) {
      vm.dontShowAgain = false
      if (!commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) {
        vm.apiError = translateMarkup(
          'An error occurred while updating your preference. Please contact us at [[email]].')
      }
      return false
    } finally {
      vm.ajaxLoading = false
    }
  }
  return vm
}
export type HealthInformationModalCtrl = ReturnType<typeof HealthInformationModalCtrl>
