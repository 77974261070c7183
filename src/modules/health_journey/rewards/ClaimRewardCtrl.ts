/*
 * Lets a member check and complete their contact details and then claim one reward with them.
 * Loading the claim details also starts loading the reward and reads the order history as it was
 * when the page opened. `send` reads the history again before it posts, and an order of the same
 * reward that was not there at first means that the claim has already gone through. It needs
 * `vm.claim.data`, so it must not run before the claim details have loaded.
 */
import { computed, getCurrentScope, reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { isAlike } from '@/core/sending/isAlike'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { nationalPhone } from '@/shared/commonUtils/text/nationalPhone'
import { useForm } from '@/shared/forms/useForm'
import { forget, GOAL_OFFERED, setGoal } from './goalMarks'
import { BY_MAIL } from './rewardsService'
import type { RewardClaimDetail, RewardDetail } from './rewardsService'

const { settings: { BAD_REQUEST, NOT_FOUND } } = OV_CONSTANTS

export function ClaimRewardCtrl({ commonUtils, mixPanelService, rewardsService }: Services, { params }: ScreenInputs) {
  const rewardId = params.rewardId as number
  // Kept here because `vm.reward` is made after an await, when there is no current scope any more.
  const scope = getCurrentScope()!
  const track = (event: string, more?: object) => mixPanelService.trackEvent(event, { id: rewardId, ...more })

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('claim_reward'),
    form: useForm(),
    /** The form edits this object, which is then sent. */
    claim: loading(async () => {
      // If this fails, `notClaimable` sets the message and throws again, so neither the reward nor
      // the history is asked for.
      const claim = await rewardsService.getRewardClaimDetail(rewardId).catch(notClaimable)
      vm.reward = scope.run(() => loading(askForReward))
      // A failing history must not keep the form from showing. `orders` is then undefined, and
      // `send` posts without looking for an earlier claim.
      const orders = await rewardsService.getRewardHistory().catch(() => undefined)
      // Missing contact details have to be filled in.
      const { address_line_1, city, state, zipcode } = claim.address ?? {}
      // One missing part, such as the zipcode, is enough for the whole address to count as
      // missing.
      const hasAddress = address_line_1 && city && state && zipcode
      Object.assign(vm, { changesEmail: !claim.email, changesPhone: !claim.phone, changesAddress: !hasAddress })
      // The address is copied and is an object even if none came, so the form has something to
      // edit. `orders` travels with the claim and is split off again in `send`.
      return { ...claim, phone: nationalPhone(claim.phone), address: { ...claim.address }, orders }
    }),
    /** Name and picture. The form shows without waiting for them. */
    reward: undefined as Loading<RewardDetail> | undefined,
    rewardFailure: translateMarkup(
      'An error occurred while getting reward detail. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'),
    failure: '' as string | Markup,
    isByMail: computed((): boolean => vm.claim.data?.reward_type === BY_MAIL),
    changesEmail: false,
    changesPhone: false,
    changesAddress: false,
    claiming: sending(() =>
      translateMarkup('An error occurred while claiming reward. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')),
    send,
    goBack: () => leaving(() => leadBack('reward_details', { rewardId })),
  })
  const leaving = askToLeave(() => vm.form.dirty)

  // Returns `never`, so after the `catch` the claim keeps its type without undefined.
  function notClaimable(error: ApiError): never {
    track('Error getting reward detail', { error: error.status })
    vm.failure = error.status === NOT_FOUND ? translate('Reward not found.')
      : error.status === BAD_REQUEST ? translate('You do not have enough points to claim this reward.')
        : translateMarkup('An error occurred while getting claim detail. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
    throw error
  }
  // Serves both `vm.reward` and `send`, which asks again if the reward has not loaded by then.
  async function askForReward() {
    try {
      const reward = await rewardsService.getRewardDetails(rewardId)
      track('Get Reward Details')
      return reward
    } catch (error) {
      track('Error getting reward details')
      throw error
    }
  }

  function notClaimed(error: ApiError): never {
    track('Error claiming reward')
    throw error
  }

  // Sends just what this kind of reward needs: with `reward_type` 1 the body is `{ email }`,
  // otherwise the address fields with the phone number beside them.
  const bodyOf = ({ address, email, phone }: RewardClaimDetail) => vm.isByMail ? { email } : { ...address, phone_number: nationalPhone(phone) }

  function send() {
    const { orders, ...claim } = vm.claim.data!
    const body = bodyOf(claim)
    let reward = vm.reward?.data
    /** The reward stays claimed, even if clearing the goal fails. */
    async function claimed() {
      track('Reward Claimed')
      if (params.isTarget === 'true' && reward?.is_targeted) await clearGoal()
      return true
    }
    /** Whether the reward was claimed since this page opened: by a try whose answer was lost, or in another window. */
    async function isOrdered() {
      const now = await rewardsService.getRewardHistory()
      // A matching name is not enough, as the member may have claimed the same reward before. If
      // order 1 was there at opening and the history now holds 1 and 3, both with this name, 3 is
      // the new one. `orders` is certain to be set here, since both callers test it first.
      return !!reward && now.some(({ id, reward: ordered }) => isAlike(ordered?.name, reward!.name) && !orders!.some((order) => isSameId(order.id, id)))
    }
    // Resolves to true for a claim made now and to false for one found in the history, which
    // decides between leaving the page and showing a message.
    return vm.claiming.send(async () => {
      // Orders have the reward's name but not its id, so `isOrdered` needs the name.
      reward ??= await askForReward().catch(notClaimed)
      // If the history can't be read now, the claim stops here instead of risking a second order.
      if (orders && await isOrdered().catch(notClaimed)) return false
      await rewardsService.claimReward(body, rewardId).catch(notClaimed)
      return claimed()
    }, (isNew) => {
      // Replaces this page in the browser's history, so that going back doesn't lead to the form
      // of a claimed reward.
      if (isNew) void leaveFor('rewards_history', {}, { replace: true })
      else vm.claiming.failure = translate('You have claimed this reward already. You will find it in your rewards history.')
    }, {
      success: (isNew) => isNew ? translate('You have claimed [[rewardName]].', { rewardName: reward!.name }) : undefined,
      failure: translate('Your reward could not be claimed. Please try again.'),
      entry: body, found: orders && (async () => await isOrdered() ? claimed() : undefined),
    })
  }

  // Catches its own errors, so a claim that went through is never reported as failed because of
  // the goal.
  async function clearGoal() {
    try {
      await setGoal(rewardId, false)
      // Comes after `setGoal`, so the mark stays if the goal could not be cleared.
      forget(GOAL_OFFERED)
      track('Set Goal Reward')
    } catch { track('Error setting goal reward') }
  }
  return vm
}
export type ClaimRewardCtrl = ReturnType<typeof ClaimRewardCtrl>
