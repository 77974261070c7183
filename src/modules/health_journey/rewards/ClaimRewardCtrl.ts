import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { nationalPhone } from '@/shared/commonUtils/text/nationalPhone'
import { useForm } from '@/shared/forms/useForm'
import { forget, GOAL_OFFERED, HAS_GOAL } from './goalMarks'
import { BY_MAIL } from './rewardsService'
import type { RewardClaimDetail } from './rewardsService'

const { settings: { BAD_REQUEST, NOT_FOUND } } = OV_CONSTANTS

/** Where a reward goes, and then it is the member's. */
export function ClaimRewardCtrl({ commonUtils, dynamicSettingsService, mixPanelService, rewardsService }: Services, { params }: ScreenInputs) {
  const rewardId = params.rewardId as number
  const newest = latest()
  const track = (event: string) => mixPanelService.trackEvent(event, { id: rewardId })

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('claim_reward'),
    form: useForm(),
    /** Edited in place: what stands there is what is sent. */
    claim: loading(async () => {
      const [claim, reward] = await Promise.all([rewardsService.getRewardClaimDetail(rewardId), rewardsService.getRewardDetails(rewardId)])
      // What is missing has to be filled in.
      Object.assign(vm, { changesEmail: !claim.email, changesPhone: !claim.phone, changesAddress: !claim.address?.address_line_1 })
      return { ...claim, phone: nationalPhone(claim.phone), address: { ...claim.address }, reward }
    }),
    failure: computed((): string | Markup => failureOf(vm.claim.error as ApiError | undefined)),
    isByMail: computed((): boolean => vm.claim.data?.reward_type === BY_MAIL),
    changesEmail: false,
    changesPhone: false,
    changesAddress: false,
    error: undefined as Markup | undefined,
    send,
    goBack: () => { void commonUtils.goBackToState(params.params, 'reward_details', { rewardId }) },
  })

  function failureOf(error?: ApiError) {
    if (error?.status === NOT_FOUND) return translate('Reward not found.')
    if (error?.status === BAD_REQUEST) return translate('You do not have enough points to claim this reward.')
    return translateMarkup('An error occurred while getting claim detail. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
  }

  const bodyOf = ({ address, email, phone }: RewardClaimDetail) => vm.isByMail ? { email } : { ...address, phone_number: nationalPhone(phone) }

  async function send() {
    const { data: claim } = vm.claim
    vm.error = undefined
    try {
      await newest(rewardsService.claimReward(bodyOf(claim!), rewardId))
    } catch {
      vm.error = translateMarkup('An error occurred while claiming reward. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
      return track('Error claiming reward')
    }
    track('Reward Claimed')
    // It is the member's now, whatever becomes of the goal.
    if (params.isTarget === 'true' && claim!.reward.is_targeted) await newest(clearGoal())
    void commonUtils.goToState('rewards_history')
  }

  async function clearGoal() {
    try {
      await rewardsService.targetRewardToggle(rewardId)
      forget(GOAL_OFFERED, HAS_GOAL)
      track('Set Goal Reward')
      await dynamicSettingsService.refreshMemberDynamicSettingsCache()
    } catch { track('Error setting goal reward') }
  }
  return vm
}
export type ClaimRewardCtrl = ReturnType<typeof ClaimRewardCtrl>
