/*
 * Shows one reward order with its status history, oldest step first. The loader sorts the steps
 * and has `wordsOf` put each into words, using the carrier and tracking number, which belong to
 * the order and not to the step. The finished steps are kept on the loaded order, so the page has
 * nothing left to work out.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ScreenInputs } from '@/core/screens'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import type { RewardOrderDetail, RewardOrderStatus } from './rewardsService'

const SHIPPED = 2
const carriers: Record<string, string | undefined> = OV_CONSTANTS.SHIPPER_TRACKING_PARAMETERS

/** The status in words. For known carriers the tracking number links to their page. */
export function wordsOf({ status, status_id }: RewardOrderStatus, { shipper_name, shipping_id }: RewardOrderDetail) {
  // Without a carrier or a number there is nothing to track, so even a shipped step keeps its
  // plain status.
  if (!isSameId(status_id, SHIPPED) || !shipper_name || !shipping_id) return status
  // The name is looked up in lower case, so the keys of `carriers` have to be lower case too. An
  // unknown carrier gives undefined, and the number shows without a link.
  const page = carriers[shipper_name.toLowerCase()]
  const number = `${translate('tracking')} #${shipping_id}`
  // The number is encoded for the address alone: "A 1" becomes "A%201" in the link but reads "A 1"
  // on the page.
  const trackingID = page ? markup`<a href="${page + encodeURIComponent(shipping_id)}">${number}</a>` : number
  return translateMarkup('Has been shipped via [[shipperName]] - [[trackingID]]', { shipperName: shipper_name, trackingID })
}

export function RewardHistoryDetailCtrl({ commonUtils, rewardsService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('reward_history_detail'),
    order: loading(async () => {
      const order = await rewardsService.getRewardHistoryDetail(params.id as number)
      // The dates are compared as text, which gives the order of time as long as they share a
      // format that starts with the year.
      const steps = recordsOf(order.status_history).sort((a, b) => a.created_at < b.created_at ? -1 : 1)
      // An order without a reward gets an empty one, so that its fields can be read unchecked.
      // Steps without any text are dropped.
      return { ...order, reward: order.reward ?? {}, steps: steps.map((step) => ({ ...step, text: wordsOf(step, order) })).filter(({ text }) => text) }
    }),
    failure: translateMarkup('An error occurred while loading Reward Order Detail. Please contact us at [[email]].'),
    openPartner: (rewardPartnerId: number) =>
      void openPage('reward_partner_details', { rewardPartnerId }),
    goBack: () => { void leadBack('rewards_history') },
  })
  // Gives no title until the order has loaded, and just the word for "Reward" if it has no name.
  titlePage(() => vm.order.data && [translate('Reward'), vm.order.data.reward.name].filter(Boolean).join(' - '))
  return vm
}
export type RewardHistoryDetailCtrl = ReturnType<typeof RewardHistoryDetailCtrl>
