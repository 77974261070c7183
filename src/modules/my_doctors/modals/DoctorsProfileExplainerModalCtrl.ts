import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

export function DoctorsProfileExplainerModalCtrl(_services: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const content: ExplainerContent<{ text: string, list: string[] }> = {
    heading: {
      text: translate('Get to Know this Provider'), mixpanelText: 'Get to Know this Provider', image: OV_CONSTANTS.images.doctorAlpha,
    },
    body: {
      text: translate('On a doctor\'s profile page, you can:'),
      list: [
        translate('Add them as your primary care provider or as a favorite.'),
        translate('View their qualifications, contact their office, or get directions.'),
        translate('Get your medical records if you’ve seen them before.'),
      ],
    },
    closeButton: { text: translate('Got It'), mixpanelText: 'Got It', onClick: () => modalInstance.close() },
  }
  return { content }
}
