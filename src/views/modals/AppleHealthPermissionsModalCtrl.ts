/*
 * Offers three ways out of the dialog, each of which closes it with a result. Cancelling closes it
 * too, with openDodirUPI false, so a caller has to read the flags and not just wait for a result.
 */
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'

interface Inputs { modalInstance: ModalInstance<{ connectApple?: true, openDodirUPI?: boolean }> }

/** iPhone only: asks whether to connect Apple Health or another device. */
export const AppleHealthPermissionsModalCtrl = (_: Services, { modalInstance }: Inputs) => ({
  connectApple: () => modalInstance.close({ connectApple: true }),
  connectOther: () => modalInstance.close({ openDodirUPI: true }),
  cancel: () => modalInstance.close({ openDodirUPI: false }),
})
export type AppleHealthPermissionsModalCtrl = ReturnType<typeof AppleHealthPermissionsModalCtrl>
