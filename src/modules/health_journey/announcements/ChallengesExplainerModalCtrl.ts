/*
 * Builds the content of the dialog from two flags: whether rewards are enabled and whether one is
 * already selected. These pick the heading, the paragraph and the buttons. The content is returned
 * at once, and in the case without rewards its paragraph follows later.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerButton, ExplainerContent } from '@/shared/user_interaction/explainerContent'
import type { ChallengeExplainer } from '../journeyService'

/** Dialog after the member's very first challenge, with what to do next. */
export function ChallengesExplainerModalCtrl(
  { appStorage, dynamicSettingsService }: Services,
  { isRewardsEnabled, isSomeRewardSelected, journeyId, modalInstance }: ChallengeExplainer & { modalInstance: ModalInstance<number> },
) {
  // The untranslated text goes along as mixpanelText, so tracking does not depend on the language.
  const button = (text: string, onClick: () => void): ExplainerButton => ({ text: translate(text), mixpanelText: text, onClick })
  // Closing hands the journey id to whoever opened the dialog; dismissing gives no result.
  const start = button('Start Next Challenge', () => modalInstance.close(journeyId))
  const dismiss = () => modalInstance.dismiss()
  const heading = isRewardsEnabled && !isSomeRewardSelected
    ? 'Amazing! You completed your first challenge.' : 'Amazing! You completed the first challenge of your Health Journey.'

  // Reactive because the body starts empty and may be filled after the dialog is on screen. The
  // start button is the default and stays in place unless a case below replaces it.
  const content: ExplainerContent<{ paragraphs: string[] }> = reactive({
    heading: { text: translate(heading), mixpanelText: heading, image: OV_CONSTANTS.images.trophyInCircle },
    body: { paragraphs: [] }, closeButton: start, onCrossClick: dismiss,
  })

  function openRewards() {
    dismiss()
    void openPage('rewards')
  }

  if (isRewardsEnabled && isSomeRewardSelected) {
    content.body.paragraphs = [translate('You\'re on your way to your first reward. Keep at it. You can also visit your to-do list for more ideas for earning points.')]
    content.dismissButton = button('Done', dismiss)
  } else if (isRewardsEnabled) {
    content.body.paragraphs = [translate('Rack up points, earn free stuff! Be sure to check out “My Rewards.”')]
    // The way to the rewards is offered only with read permission for journeys; otherwise the main
    // button just dismisses the dialog. Starting the next challenge moves to the second button.
    content.closeButton = Orvia.rootScope.kinfoldSectionPermissions?.journeys?.read
      ? button('View Rewards', openRewards) : button('Let\'s Get Started', dismiss)
    content.dismissButton = start
  } else {
    const firstName = appStorage.get<UserInfo>('user_info')?.first_name
    // A failed request becomes undefined settings, so the member still gets a paragraph, the one
    // that does not mention points.
    void dynamicSettingsService.memberDynamicSettings().catch(() => undefined).then((settings) => {
      content.body.paragraphs = [translate(settings?.member_permissions?.points_permission
        ? 'Keep racking up the points, [[firstName]]! There are lots of challenges waiting for you in your Journey.'
        : 'There are plenty more challenges waiting for you. Keep up the good work, [[firstName]].', { firstName })]
    })
  }
  return { content }
}
