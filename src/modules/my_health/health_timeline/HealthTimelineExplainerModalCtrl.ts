import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { MedicalHistoryItem } from '@/shared/records/medicalHistory'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

interface Inputs { medicalHistories: MedicalHistoryItem[], modalInstance: ModalInstance }

export function HealthTimelineExplainerModalCtrl(_: Services, { medicalHistories, modalInstance }: Inputs) {
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: {
      text: translate('Health Timeline'), mixpanelText: 'Health Timeline', image: OV_CONSTANTS.images.explainerModals.healthTimeline,
    },
    body: {
      paragraphs: [
        translate('This is your record of your medical history.'),
        translate(medicalHistories.length
          ? 'As you’ll find, some of your information has already been added. Simply click on any item to see expanded details.'
          : 'After you’ve connected your medical records, you can click on any item to see expanded details.'),
      ],
    },
    closeButton: { text: translate('Got It'), mixpanelText: 'Got It', onClick: () => modalInstance.close() },
    onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
