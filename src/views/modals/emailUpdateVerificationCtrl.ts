import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'

/** Confirms a new e-mail address by the link of the letter to the old one. */
export function emailUpdateVerificationCtrl(
  { mixPanelService, profileService }: Services,
  { changed, modalInstance, token, uid }: { changed?: () => void, modalInstance: ModalInstance, token: string, uid: string },
) {
  return {
    changing: loading(async () => {
      await profileService.verifyEmailUpdate(uid, token)
      changed?.()
      mixPanelService.trackEvent('Email Changed')
      return true
    }),
    close: () => modalInstance.close(),
  }
}
export type emailUpdateVerificationCtrl = ReturnType<typeof emailUpdateVerificationCtrl>
