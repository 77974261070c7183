import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** What a session knows of the member's goal, so that nobody is asked for one twice. */
export const HAS_GOAL = 'reward_selected'
export const HINT_SHOWN = 'show_reward_page_modal'
export const GOAL_OFFERED = 'set_reward_modal'

export const remember = (mark: string) =>
  Orvia.services.appStorage.set(mark, true, { expires: OV_CONSTANTS.SESSION_COOKIE_AGE, expirationUnit: 'seconds' })
export const forget = (...marks: string[]) => marks.forEach((mark) => Orvia.services.appStorage.remove(mark))
export const isMarked = (mark: string) => !!Orvia.services.appStorage.get(mark)

export const isGoal = async (rewardId: number) => !!(await Orvia.services.rewardsService.getRewardDetails(rewardId)).is_targeted
/** The platform can only toggle a goal, so check first: another window may have changed it. */
export async function setGoal(rewardId: number, wanted: boolean) {
  const { dynamicSettingsService, rewardsService } = Orvia.services
  if (await isGoal(rewardId) !== wanted) await rewardsService.targetRewardToggle(rewardId)
  await dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => {})
}
