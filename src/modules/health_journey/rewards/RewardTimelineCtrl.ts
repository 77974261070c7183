import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { endlessList } from '@/core/loading/endlessList'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import { translate } from '@/core/texts/texts'
import type { PointsEntry } from './rewardsService'

/** What earned the member their points. */
export function RewardTimelineCtrl({ rewardsService }: Services) {
  const total = reactive({ points: 0 })
  Orvia.rootScope.pageTitle = translate('Points Earned')
  return reactive({
    total,
    entries: endlessList<PointsEntry>(async (page) => {
      const { results, total_points } = await rewardsService.getRewardTimeline({ page }).catch((error: ApiError) => {
        // Without points even the first page may be a 404.
        if (page > 1 || error.status !== OV_CONSTANTS.settings.NOT_FOUND) throw error
        return { results: [], total_points: 0 }
      })
      total.points = total_points ?? 0
      // A full page may be the last one. The next request then gets a 404, which ends the list.
      return { results, next: recordsOf(results).length >= (Orvia.rootScope.rewardTimeLinePageSize || 1) }
    }),
    start: () => void openPage('journeys'),
    openRewards: () => void openPage('rewards'),
    goBack: () => { void leadBack('journeys') },
  })
}
export type RewardTimelineCtrl = ReturnType<typeof RewardTimelineCtrl>
