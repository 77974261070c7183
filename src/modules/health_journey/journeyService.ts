import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

export interface ChallengeExplainer { isRewardsEnabled: boolean, isSomeRewardSelected: boolean, journeyId: number }

const { templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

export class JourneyService {
  constructor(private services: Services) {}

  /**
   * Explains the member's first completed challenge, unless they have seen the explanation or
   * their settings can't be read. Uses `asyncModal`, as a change of page would close the dialog.
   */
  async openChallengeExplainerModal(journeyId: number): Promise<ModalInstance<number> | undefined> {
    const { commonUtils, dynamicSettingsService, userInteractionService } = this.services
    const settings = await dynamicSettingsService.memberDynamicSettings().catch(() => undefined)
    if (!settings || !await userInteractionService.markInteractionComplete(USER_INTERACTIONS.SHOW_CHALLENGES_EXPLAINER_MODAL)) return
    return commonUtils.asyncModal({
      templateUrl: templateUrls.simpleExplainerModal, controller: 'ChallengesExplainerModalCtrl',
      resolve: {
        isRewardsEnabled: !!settings.member_permissions?.rewards_permission,
        isSomeRewardSelected: !!settings.member_info?.is_reward_targeted, journeyId,
      },
    })
  }
}

declare module '@/core/orvia' {
  interface Services { journeyService: JourneyService }
}
Orvia.service('journeyService', (services) => new JourneyService(services))
