/*
 * Builds the texts, image and button handlers of the dialog that welcomes a member to the Health
 * Journey, with a second paragraph that promises prizes only when rewards are enabled.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'

/**
 * `introduceJourney` names this function in a string, so a rename has to be made there as well.
 */
export function JourneyExplainerModalCtrl(_: Services, { modalInstance, rewardsEnabled }: { rewardsEnabled: boolean, modalInstance: ModalInstance }) {
  // Visible texts go through `translate`, while `mixpanelText` keeps the English wording, so the
  // tracked text is the same in each language.
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: {
      text: translate('Welcome to Your Health Journey'), mixpanelText: 'Welcome to Your Health Journey',
      image: OV_CONSTANTS.images.explainerModals.healthJourney,
    },
    body: {
      paragraphs: [
        translate('This is where you\'ll find challenges designed to help you be healthy and earn points.'),
        translate(rewardsEnabled
          ? 'Points are redeemable for fun, good-for-you prizes found in "My Rewards." Earn them through challenges, healthy behaviors, even simply setting up your account.'
          : 'Think of points as our way of giving you a virtual high-five. They also let you unlock the next level in your Health Journey. Earn them through challenges, healthy behaviors, even simply setting up your account.'),
        translate('New challenges appear all the time, so check back often!'),
      ],
    },
    closeButton: { text: translate('Got It'), mixpanelText: 'Got It', onClick: () => modalInstance.close() },
    // The cross dismisses where the button closes, which keeps the two ways out distinct for
    // whoever opened the modal.
    onCrossClick: () => modalInstance.dismiss(),
  }
  return { content }
}
