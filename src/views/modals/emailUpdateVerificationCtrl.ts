import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { isLost } from '@/core/sending/sending'

const { BAD_REQUEST } = OV_CONSTANTS.settings

interface Inputs {
  /** Forgets the address that sign-in remembers, which may be the old one now. */
  forgetEmail?: () => void
  modalInstance: ModalInstance
  token: string
  uid: string
}

/** Confirms a new e-mail address by a link sent to the old one. The link works once. */
export function emailUpdateVerificationCtrl(
  { mixPanelService, profileService }: Services, { forgetEmail = () => {}, modalInstance, token, uid }: Inputs,
) {
  let isInDoubt = false

  async function confirm(): Promise<'changed' | 'perhaps'> {
    try {
      await profileService.verifyEmailUpdate(uid, token)
    } catch (error) {
      // If the first answer was lost, a refusal of the next try may mean that the first one worked.
      if (isInDoubt && (error as ApiError).status === BAD_REQUEST) return 'perhaps'
      if (isLost(error as ApiError)) {
        isInDoubt = true
        forgetEmail()
      }
      throw error
    }
    forgetEmail()
    mixPanelService.trackEvent('Email Changed')
    return 'changed'
  }

  return { changing: loading(confirm), close: () => modalInstance.close() }
}
export type emailUpdateVerificationCtrl = ReturnType<typeof emailUpdateVerificationCtrl>
