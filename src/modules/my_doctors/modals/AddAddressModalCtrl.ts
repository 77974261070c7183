import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { InfoModalContent } from '@/shared/commonUtils/dialogs/general/genericInfoModal'

/** Asks for a home address to search near. Dismissed if the member doesn't add one now. */
export const AddAddressModalCtrl = (_: Services, { modalInstance }: { modalInstance: ModalInstance }): InfoModalContent => ({
  image: OV_CONSTANTS.images.alerts,
  removeImgBg: true,
  heading: translate('Address not found'),
  paragraphs: [translate('It looks like you don’t have an address on file. We won’t be able to search for providers near you without one - want to add this now in your profile?')],
  buttons: [
    {
      id: 'goto-profile', class: 'orvia-btns__primary', text: translate('Yes, take me to my profile'),
      onClick() {
        void openPage('edit_profile')
        modalInstance.close()
      },
    },
    {
      id: 'close-action', class: 'orvia-btns__secondary', text: translate('No, I’ll do it later'),
      onClick: () => modalInstance.dismiss(),
    },
  ],
})
