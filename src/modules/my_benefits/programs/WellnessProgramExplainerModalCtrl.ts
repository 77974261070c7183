/*
 * Supplies the texts and buttons of the introduction to the wellness program. How the member
 * leaves it decides about the onboarding to-do: `openWellnessProgramExplainerModal` reads the
 * reason of the dismissal and completes the to-do unless that is `TO_MAIN_MENU`. The
 * `mixpanelText` values stay untranslated, so they are the same in each language.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'
import { TO_MAIN_MENU } from './programsService'

export function WellnessProgramExplainerModalCtrl(
  _: Services, { clientName, modalInstance }: { clientName?: string, modalInstance: ModalInstance },
) {
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: {
      text: translate('Wellness Program'), mixpanelText: 'Wellness Program', image: OV_CONSTANTS.images.explainerModals.wellnessProgram,
    },
    body: {
      paragraphs: [
        translate('Did you know you can take steps towards completing your [[clientName]] Wellness Program, right here in your app?', { clientName }),
        translate('Keep track of your requirements, complete challenges, view your progress to date, and more. Ready to check it out?'),
      ],
    },
    closeButton: { text: translate('Let\'s Get Started'), mixpanelText: 'Let\'s Get Started', onClick: () => modalInstance.close() },
    dismissButton: {
      text: translate('Main Menu'), mixpanelText: 'Main Menu',
      onClick() {
        // Without this reason the to-do would be completed, as if the member had gone on to the
        // program.
        modalInstance.dismiss(TO_MAIN_MENU)
        void openPage('dashboard')
      },
    },
    // No reason is given here, so closing by the cross counts as having seen the introduction.
    onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
