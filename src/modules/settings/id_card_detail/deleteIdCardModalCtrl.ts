import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { InfoModalContent } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import type { ModalInstance } from '@/shared/modal/modalService'

export interface CardRemoval { name: string, remove: () => Promise<void> }

/** Asks before a card goes for good. */
export function deleteIdCardModalCtrl(_: Services, { modalInstance, name, remove }: CardRemoval & { modalInstance: ModalInstance }) {
  const question = translate('You are about to delete this [[name]] from your account.', { name })
  const vm: InfoModalContent = reactive({
    image: OV_CONSTANTS.images.alert, removeImgBg: true, heading: translate('Delete [[name]]', { name }), paragraphs: [question],
    buttons: [
      { id: 'delete-action', text: translate('Delete Card'), class: 'orvia-btns__secondary orvia-btns--danger', isBusy: false, onClick: confirm },
      { id: 'cancel-action', text: translate('Cancel'), class: 'orvia-btns__secondary', onClick: () => modalInstance.dismiss() },
    ],
  })

  async function confirm() {
    const [button] = vm.buttons!
    if (button!.isBusy) return
    button!.isBusy = true
    try {
      await remove()
      modalInstance.close()
    } catch {
      vm.paragraphs = [question, translateMarkup('An error occurred while deleting card. Please contact us at [[email]].')]
      button!.isBusy = false
    }
  }
  return vm
}
