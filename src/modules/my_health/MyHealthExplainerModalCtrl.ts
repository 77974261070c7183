import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

export function MyHealthExplainerModalCtrl(_: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: {
      text: translate('Your Complete Health Record'), mixpanelText: 'Your Complete Health Record',
      image: OV_CONSTANTS.images.health_record,
    },
    body: {
      paragraphs: [
        translate('You’ve discovered the home for your health information — current, past, and future.'),
        translate('Having your information in your own hands is an empowering step towards managing your health. You’re on your way!'),
      ],
    },
    closeButton: { text: translate('Continue'), mixpanelText: 'Continue', onClick: () => modalInstance.close() },
    onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
