/*
 * Supplies the text and buttons of a dialog that invites the member to connect a health device.
 * The right to change `myFitness` is read once, so the button's label and what it does always
 * agree: with the right it goes on to `connectDevice`, without it the dialog merely closes.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

interface Inputs { connectDevice: () => void, modalInstance: ModalInstance }

export function ConnectedHealthExplainerModalCtrl(_: Services, { connectDevice, modalInstance }: Inputs) {
  const mayConnect = mayChange('myFitness')
  const button = mayConnect ? 'Connect My Device' : 'Let\'s Get Started'
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: {
      text: translate('Connected Health'), mixpanelText: 'Connected Health', image: OV_CONSTANTS.images.explainerModals.connected_health,
    },
    body: {
      paragraphs: [
        translate('Do you have a fitness tracker or wearable health device? You can connect it with your app so all your data lives in one handy spot.'),
      ],
    },
    closeButton: {
      text: translate(button), mixpanelText: button,
      // Closes first, so this dialog is already told to go when `connectDevice` starts its own
      // steps.
      onClick() {
        modalInstance.close()
        if (mayConnect) connectDevice()
      },
    },
    onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
