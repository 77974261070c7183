import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent, ExplainerPoint } from '@/shared/user_interaction/explainerContent'

/** Introduces the medicines to members who open them for the first time. */
export function MedicationsExplainerModalCtrl(
  _services: Services, { medicationsExist, modalInstance }: { medicationsExist: number, modalInstance: ModalInstance },
) {
  const { images } = OV_CONSTANTS
  const content: ExplainerContent<{ sectionsList: ExplainerPoint[] }> = {
    heading: {
      text: translate('Let’s get started managing your medicine!'),
      mixpanelText: 'Let’s get started managing your medicine!', image: images.medicinesMain,
    },
    body: {
      sectionsList: [
        medicationsExist
          ? {
            image: images.medicinesSearch, title: translate('Review medicines we found'),
            text: translate('We’ve already pulled in your medicines for you. Just review and add ‘em to your list.'),
          }
          : {
            image: images.bannerImageMedications, title: translate('Add your medicine'),
            text: translate('Create a list of your medicines to stay organized, safe, and on-track.'),
          },
        {
          image: images.medicinesReminder, title: translate('Create reminders'),
          text: translate('Set reminders for any medicines you wish. We all need a nudge sometimes.'),
        },
      ],
    },
    closeButton: { text: translate('Go Explore'), mixpanelText: 'Yes', onClick: () => modalInstance.close() },
  }
  return { content }
}
