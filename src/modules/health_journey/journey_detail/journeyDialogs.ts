/*
 * Opens the dialogs of the journey page: a notice that challenges are running low, the
 * introduction to the journey, and the offer to choose a reward goal. The first two share one
 * template, but the notice passes its content in directly while the introduction leaves that to a
 * controller. The offer alone depends on a stored mark, which it reads before opening and sets
 * once the member has responded.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent } from '@/shared/user_interaction/explainerContent'
import { GOAL_OFFERED, isMarked, remember } from '../rewards/goalMarks'

const { images, MODAL_SIZE, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

const NOTICES = [
  {
    heading: 'You\'re on a roll!', button: 'OK, got it',
    text: 'You\'ve been completing challenges like a champ, [[first_name]]. Your Health Journey is low on challenges at the moment, but keep checking. New ones are added on a rolling basis.',
  },
  {
    heading: 'Rising to the challenge', button: 'Sounds good',
    text: '[[first_name]], you\'re doing great with your challenges! Keep checking in to find new ones waiting for you.',
  },
  {
    heading: 'Look at you go!', button: 'Will do',
    text: '[[first_name]], these challenges are no match for you. Keep taking healthy steps and check back often for new challenges.',
  },
]

/** For members who have completed nearly all challenges. */
export function openLowChallengeNotice(sequence: number) {
  const { appStorage, modalService } = Orvia.services
  // `sequence` counts from zero: 2 picks "Look at you go!", while 3 or -1 finds nothing and falls
  // back to the first notice.
  const { button, heading, text } = NOTICES[sequence] ?? NOTICES[0]!
  // The handlers use `modal`, which is declared further down. That works because they run on a
  // click, after `open` has returned.
  const content: ExplainerContent<{ paragraphs: string[] }> = {
    heading: { text: translate(heading), mixpanelText: heading, image: images.explainerModals.healthJourney },
    body: { paragraphs: [translate(text, { first_name: appStorage.get<UserInfo>('user_info')?.first_name })] },
    closeButton: { text: translate(button), mixpanelText: button, onClick: () => modal.close() },
    onCrossClick: () => modal.dismiss(),
  }
  const modal = modalService.open({
    templateUrl: templateUrls.simpleExplainerModal, size: MODAL_SIZE.SIZE_400, resolve: { content },
  })
}

export const introduceJourney = (rewardsEnabled: boolean) => Orvia.services.userInteractionService.openExplainerModal(
  USER_INTERACTIONS.SHOW_HEALTH_JOURNEY_EXPLAINER_MODAL, {
    templateUrl: templateUrls.simpleExplainerModal, controller: 'JourneyExplainerModalCtrl', size: MODAL_SIZE.SIZE_400,
    resolve: { rewardsEnabled },
  })

/** Offers to choose a reward goal, once a session and after any other dialog. */
export async function offerGoal(isHere: () => boolean) {
  const { commonUtils } = Orvia.services
  if (isMarked(GOAL_OFFERED)) return
  const modal = await commonUtils.asyncModal({
    templateUrl: templateUrls.genericInfoModal,
    resolve: {
      heading: translate('Select a Reward Goal!'),
      paragraphs: [translate('Choose a reward you would like to work towards and redeem!')],
      buttons: [
        {
          class: 'orvia-btns__primary', text: translate('View Rewards'), onClick() {
            modal.close()
            void openPage('rewards')
          },
        },
        { class: 'orvia-btns__secondary', text: translate('Not Now'), onClick: () => modal.dismiss() },
      ],
    },
  })
  // The dialog may open after the member has left the page.
  if (!isHere()) return modal.dismiss()
  // Defined and attached after the `isHere` check, so an offer withdrawn because the member left
  // isn't marked and can be made again.
  const note = () => remember(GOAL_OFFERED)
  // Passed for both outcomes: the offer counts as made whether the result fulfils or rejects, and
  // a rejection doesn't go unhandled.
  modal.result.then(note, note)
}
