/*
 * Shows one reward, tells whether the member's points suffice for it and lets them make it their
 * goal or drop it as such. `toggleGoal` asks for confirmation where a goal would be lost, changes
 * the goal on the platform and then updates the loaded reward in place. The reward is also fetched
 * anew when the page comes back to the front, unless a change is under way.
 */
import { computed, reactive } from 'vue'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { whenBackInFront } from '@/core/whenBackInFront'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { forget, HAS_GOAL, HINT_SHOWN, isGoal, remember, setGoal } from './goalMarks'

/** The platform's refusal to set a goal for which the member has enough points already. */
const REACHED = 'Already achieved this target.You can claim it now.'

export function RewardDetailsCtrl({ commonUtils, mixPanelService, rewardsService }: Services, { params }: ScreenInputs) {
  const rewardId = params.rewardId as number
  const failure = translateMarkup('An error occurred while loading reward detail. Please contact us at [[email]].')

  // `hasEnough` compares with Infinity while the price is unknown, so that a reward still loading
  // can't look affordable: 0 >= Infinity is false. With 500 points for a reward of 500 it is true.
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('reward_details'),
    reward: loading(() => rewardsService.getRewardDetails(rewardId)),
    failure,
    /** The member's points, not the reward's. */
    points: computed((): number => vm.reward.data?.member?.current_points ?? 0),
    hasEnough: computed((): boolean => vm.points >= (vm.reward.data?.points ?? Infinity)),
    mayAct: mayChange('journeys'),
    news: '',
    changing: sending(({ response }) => {
      // Compared as whole text, so `REACHED` must match the platform's wording to the letter. Any
      // other refusal shows the general failure.
      if (response?.data !== REACHED) return failure
      vm.news = translate(REACHED)
      // Loads the new points, so that the reward can be claimed.
      void vm.reward.load()
    }),
    toggleGoal,
    // Passes on whether this reward is the goal, since the claim page clears the goal after a
    // claim. The reward must have loaded.
    claim: () => void openPage('claim_reward', { rewardId, isTarget: !!vm.reward.data!.is_targeted }),
    openPartner: () => void openPage('reward_partner_details', { rewardPartnerId: vm.reward.data!.reward_partner!.id }),
    goBack: () => { void leadBack('rewards') },
  })

  // Resolves either way and never rejects: closing with Yes gives true, and dismissing the dialog
  // gives false.
  const confirmChange = () => new Promise<boolean>((resolve) => {
    const modal: ModalInstance = openInfoModal({
      heading: translate('Are you sure you want to change your reward goal?'), hideClose: true,
      buttons: [
        { id: 'change-doal', class: 'orvia-btns__primary', text: translate('Yes'), onClick: () => modal.close() },
        { id: 'dismiss-goal', class: 'orvia-btns__secondary', text: translate('No'), onClick: () => modal.dismiss() },
      ],
    })
    modal.result.then(() => resolve(true), () => resolve(false))
  })

  async function toggleGoal() {
    // Read before the first await, so the wanted state and the name are those the member saw when
    // they clicked.
    const { any_other_reward_targeted, is_targeted, name: rewardName } = vm.reward.data!
    // A first goal needs no confirmation. Dropping this goal or replacing another one does.
    if ((is_targeted || any_other_reward_targeted) && !await confirmChange()) return
    const wanted = !is_targeted
    const success = translate('You have set [[rewardName]] as your new goal.', { rewardName })
    vm.news = ''
    /** Also runs if the member has left the page. */
    function changed() {
      // Dropping the goal also forgets that the hint was shown, so the rewards page may suggest a
      // goal again.
      if (wanted) {
        remember(HAS_GOAL)
        mixPanelService.trackEvent('Added Reward Goal')
      } else forget(HINT_SHOWN, HAS_GOAL)
      return true
    }
    // The marks are set in the first function, together with the request, while the second one
    // updates the page. `found` looks up the goal and settles the change if the platform already
    // has the wanted state.
    await vm.changing.send(() => setGoal(rewardId, wanted).then(changed), () => {
      Object.assign(vm.reward.data!, { is_targeted: wanted, any_other_reward_targeted: false })
      // After dropping a goal the member stays on this page. Setting one leads them on to the
      // journeys.
      if (!wanted) return
      commonUtils.showSuccessToast(success, translate('Success!'))
      void leaveFor('journeys')
    }, { success: wanted ? success : undefined, found: async () => await isGoal(rewardId) === wanted ? changed() : undefined })
  }
  whenSent(() => vm.reward.load())
  whenBackInFront(() => rewardsService.getRewardDetails(rewardId), (newer) => {
    // An answer fetched during a change may still hold the old goal and would overwrite the new
    // one.
    if (vm.reward.data && !vm.changing.isSending) vm.reward.data = newer
  })
  return vm
}
export type RewardDetailsCtrl = ReturnType<typeof RewardDetailsCtrl>
