import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

interface Inputs { hasNoLabs: boolean, modalInstance: ModalInstance }

export function LabsExplainerModalCtrl(_: Services, { hasNoLabs, modalInstance }: Inputs) {
  const dismiss = () => modalInstance.dismiss()
  const button = !hasNoLabs ? 'View My Labs' : mayChange('labs') ? 'Connect My Labs' : 'Let\'s Get Started'
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: { text: translate('Labs'), mixpanelText: 'Labs', image: OV_CONSTANTS.images.explainerModals.labs },
    body: {
      paragraphs: hasNoLabs ? [
        translate('Keep track of your lab results over time.'),
        translate('By connecting your medical records or lab portal, you can view your numbers, learn what they mean, and find out whether you’re trending in the right direction.'),
      ] : [
        translate('This is where you’ll keep track of your lab results over time.'),
        translate('The lab results we have on file are already loaded into your account. This means you can view your numbers, learn what they mean, and find out whether you’re trending in the right direction.'),
      ],
    },
    closeButton: { text: translate(button), mixpanelText: button, onClick: dismiss },
    onCrossClick: dismiss,
  }
  return { content }
}
