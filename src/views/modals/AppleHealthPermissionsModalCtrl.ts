import type { Services } from '@/core/orvia'
import type { ModalInstance } from '@/core/modal/modalService'

interface Inputs { modalInstance: ModalInstance<{ connectApple?: true, openDodirUPI?: boolean }> }

/** On an iPhone: Apple Health, or another device. */
export const AppleHealthPermissionsModalCtrl = (_: Services, { modalInstance }: Inputs) => ({
  connectApple: () => modalInstance.close({ connectApple: true }),
  connectOther: () => modalInstance.close({ openDodirUPI: true }),
  cancel: () => modalInstance.close({ openDodirUPI: false }),
})
export type AppleHealthPermissionsModalCtrl = ReturnType<typeof AppleHealthPermissionsModalCtrl>
