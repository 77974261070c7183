import { reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'

/** Rewards that members have claimed. */
export function RewardsHistoryCtrl({ commonUtils, rewardsService }: Services, { params }: ScreenInputs) {
  return reactive({
    title: commonUtils.getTranslatedTitle('rewards_history'),
    orders: loading(() => rewardsService.getRewardHistory()),
    failure: translateMarkup('An error occurred while loading reward history. Please contact us at [[email]].'),
    open: (id: number) => void commonUtils.goToState('reward_history_detail', { id }, 'rewards_history', params),
    goBack: () => { void commonUtils.goBackToState(params.params, 'rewards') },
  })
}
export type RewardsHistoryCtrl = ReturnType<typeof RewardsHistoryCtrl>
