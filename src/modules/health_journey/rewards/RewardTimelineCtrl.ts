import { reactive } from 'vue'
import { endlessList } from '@/core/loading/endlessList'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import type { PointsEntry } from './rewardsService'

const PAGE = 20

/** What earned the member their points. */
export function RewardTimelineCtrl({ commonUtils, rewardsService }: Services, { params }: ScreenInputs) {
  const goTo = (state: string) => void commonUtils.goToState(state, {}, 'reward_timeline', params)
  const total = reactive({ points: 0 })
  Orvia.rootScope.pageTitle = translate('Points Earned')
  return reactive({
    total,
    entries: endlessList<PointsEntry>(async (page) => {
      const { results, total_points } = await rewardsService.getRewardTimeline({ page })
      total.points = total_points
      // A full page may be the last one; the platform says so when it is asked for another.
      return { results, next: results.length >= (Orvia.rootScope.rewardTimeLinePageSize ?? PAGE) }
    }),
    start: () => goTo('journeys'),
    openRewards: () => goTo('rewards'),
    goBack: () => { void commonUtils.goBackToState(params.params, 'journeys') },
  })
}
export type RewardTimelineCtrl = ReturnType<typeof RewardTimelineCtrl>
