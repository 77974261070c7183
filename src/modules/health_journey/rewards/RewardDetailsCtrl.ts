import { computed, reactive } from 'vue'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import type { ModalInstance } from '@/shared/modal/modalService'
import { forget, HAS_GOAL, HINT_SHOWN, remember } from './goalMarks'

/** A refusal that is good news. */
const REACHED = 'Already achieved this target.You can claim it now.'

/** One reward: how far it is, and what the member makes of it. */
export function RewardDetailsCtrl({ commonUtils, dynamicSettingsService, mixPanelService, rewardsService }: Services, { params }: ScreenInputs) {
  const rewardId = params.rewardId as number
  const newest = latest()
  const goTo = (state: string, to = {}) => void commonUtils.goToState(state, to, 'reward_details', params)

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('reward_details'),
    reward: loading(() => rewardsService.getRewardDetails(rewardId)),
    failure: translateMarkup('An error occurred while loading reward detail. Please contact us at [[email]].'),
    hasEnough: computed((): boolean => {
      const { member, points } = vm.reward.data ?? {}
      return !!member && member.current_points >= points!
    }),
    mayAct: mayChange('journeys'),
    news: '',
    error: undefined as Markup | undefined,
    isChanging: false,
    toggleGoal,
    claim: () => goTo('claim_reward', { rewardId, isTarget: !!vm.reward.data!.is_targeted }),
    openPartner: () => goTo('reward_partner_details', { rewardPartnerId: vm.reward.data!.reward_partner!.id }),
    goBack: () => { void commonUtils.goBackToState(params.params, 'rewards') },
  })

  const confirmChange = () => new Promise<boolean>((resolve) => {
    const modal: ModalInstance<void> = openInfoModal({
      heading: translate('Are you sure you want to change your reward goal?'), hideClose: true,
      buttons: [
        { id: 'change-goal', class: 'orvia-btns__primary', text: translate('Yes'), onClick: () => modal.close() },
        { id: 'dismiss-goal', class: 'orvia-btns__secondary', text: translate('No'), onClick: () => modal.dismiss() },
      ],
    })
    modal.result.then(() => resolve(true), () => resolve(false))
  })

  async function toggleGoal() {
    if (vm.isChanging) return
    const reward = vm.reward.data!
    vm.isChanging = true
    const isGivingUp = reward.is_targeted || reward.any_other_reward_targeted
    if (!isGivingUp || await newest(confirmChange())) await change()
    vm.isChanging = false
  }

  async function change() {
    const reward = vm.reward.data!
    vm.news = ''
    vm.error = undefined
    try {
      await newest(rewardsService.targetRewardToggle(rewardId))
    } catch (error) {
      if ((error as ApiError).response.data === REACHED) vm.news = translate(REACHED)
      else vm.error = vm.failure
      return
    }
    void dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => {})
    reward.is_targeted = !reward.is_targeted
    reward.any_other_reward_targeted = false
    if (!reward.is_targeted) return forget(HINT_SHOWN, HAS_GOAL)
    commonUtils.showSuccessToast(translate('You have set [[rewardName]] as your new goal.', { rewardName: reward.name }), translate('Success!'))
    remember(HAS_GOAL)
    mixPanelService.trackEvent('Added Reward Goal')
    void commonUtils.goToState('journeys')
  }
  return vm
}
export type RewardDetailsCtrl = ReturnType<typeof RewardDetailsCtrl>
