/*
 * Lists the member's reward orders, opens one of them by its id and leads back to the rewards; the
 * list is loaded again through `whenSent`, so it doesn't depend on the first load alone.
 */
import { reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'

export function RewardsHistoryCtrl({ commonUtils, rewardsService }: Services) {
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('rewards_history'),
    orders: loading(() => rewardsService.getRewardHistory()),
    failure: translateMarkup('An error occurred while loading reward history. Please contact us at [[email]].'),
    open: (id: number) => void openPage('reward_history_detail', { id }),
    goBack: () => { void leadBack('rewards') },
  })
  whenSent(() => vm.orders.load())
  return vm
}
export type RewardsHistoryCtrl = ReturnType<typeof RewardsHistoryCtrl>
