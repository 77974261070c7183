import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import type { ModalInstance } from '@/shared/modal/modalService'

/** Confirms a new e-mail address by the link of the letter to the old one. */
export function emailUpdateVerificationCtrl(
  { commonUtils, mixPanelService, profileService }: Services,
  { modalInstance, token, uid }: { modalInstance: ModalInstance, token: string, uid: string },
) {
  const vm = reactive({
    ajaxLoading: true,
    isChanged: false,
    apiError: undefined as string | Markup | undefined,
    close: () => modalInstance.close(),
  })

  async function verify() {
    try {
      await profileService.verifyEmailUpdate(uid, token)
      mixPanelService.trackEvent('Email Changed')
      vm.isChanged = true
    } catch (error) {
      const isExpected = commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)
      vm.apiError = Object.values(refusalsOf(error))[0] ?? (isExpected ? undefined : translateMarkup(
        'An error occurred while verifying email update. If problem persists, please contact us at [[email]].'))
    } finally {
      vm.ajaxLoading = false
    }
  }
  void verify()
  return vm
}
export type emailUpdateVerificationCtrl = ReturnType<typeof emailUpdateVerificationCtrl>
