import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'

/** Confirms a new e-mail address by the link of the letter to the old one. */
export function emailUpdateVerificationCtrl(
  { mixPanelService, profileService }: Services,
  { modalInstance, token, uid }: { modalInstance: ModalInstance, token: string, uid: string },
) {
  return {
    changing: loading(async () => {
      await profileService.verifyEmailUpdate(uid, token)
      mixPanelService.trackEvent('Email Changed')
      return true
    }),
    close: () => modalInstance.close(),
  }
}
export type emailUpdateVerificationCtrl = ReturnType<typeof emailUpdateVerificationCtrl>
