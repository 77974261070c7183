/*
 * Builds the health journey entry with its rewards sub-entries. Two sources decide what a viewer
 * gets: the section right, and the separate switches in `permissions` for journeys, rewards and
 * points. Velmont keeps the entry in the data, but hidden and disabled.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import type { MenuItem, Viewer } from '../menuItem'
import { hasSectionPermission } from '../sectionRights'
import { BOTH, clicked } from './shared'

const { ROUTE_STATES: S } = OV_CONSTANTS
/**
 * Used by both the parent and its first sub-entry, which hold the same array. Changing it in place
 * would affect both.
 */
const JOURNEY = [
  S.CHALLENGE, S.CHALLENGE_DETAILS, S.JOURNEY_DETAIL, S.JOURNEYS, S.JOURNEY_QUIZ_ANSWERS, S.JOURNEY_QUIZ_QUESTIONS,
  S.QUESTIONNAIRE_RESPONSE, S.VIDEO_TRANSCRIPT, S.QUESTIONNAIRE_QUESTIONS,
]

export function journey(viewer: Viewer): MenuItem {
  const { isVelmont, permissions } = viewer
  // Both conditions are needed, and the result is used twice: for the parent and for showing
  // Rewards on mobile.
  const permission = hasSectionPermission(viewer, 'journey') && !!permissions.journey_permission
  // Without the rewards permission this hides My Health Journey as well. The parent leads to the
  // same state, so the page keeps an entry.
  const hidden = isVelmont || !permissions.rewards_permission
  // `show_in_mobile` on Rewards is worked out apart from `hidden` and takes no account of Velmont.
  return {
    id: 'journey-item', title: isVelmont ? translate('Journey') : translate('Health Journey'), state: 'healthJourney',
    permission, hidden: isVelmont, disabled: isVelmont, select: JOURNEY,
    order: 3, order_mobile: isVelmont ? 10 : 1, platform: BOTH, icon: 'lightbulb',
    mixpanel_event: clicked('Health Journey'),
    sub_items: [
      {
        id: 'health-journey-subitem', title: translate('My Health Journey'), state: 'healthJourney', select: JOURNEY,
        hidden,
        mixpanel_event: clicked('Health Journeys'),
      },
      {
        id: 'rewards-subitem', title: translate('Rewards'), state: 'rewards', hidden,
        select: [S.CLAIM_REWARD, S.REWARD_DETAILS, S.REWARD_PARTNER_DETAILS, S.REWARDS],
        show_in_mobile: permission && !!permissions.rewards_permission, order_mobile: 14, icon: 'trophy',
        mixpanel_event: 'Menu - Rewards',
      },
      {
        id: 'reward-history-subitem', title: translate('Rewards History'), state: 'rewardsHistory', hidden,
        select: [S.REWARD_HISTORY_DETAIL, S.REWARD_HISTORY],
      },
      {
        id: 'reward-timeline-subitem', title: translate('Rewards Timeline'), state: 'rewardsTimeline',
        select: [S.REWARD_TIMELINE], hidden: !permissions.points_permission || !permissions.rewards_permission,
      },
    ],
  }
}
