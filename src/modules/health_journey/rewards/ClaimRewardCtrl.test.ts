/*
 * Runs the claim controller on stubbed service calls and checks how often a claim is posted and
 * which failure shows. The stubs share the `orders` array, so pushing to it changes the history
 * that the controller reads next.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import '@/areas'
import '@/services'
import { ClaimRewardCtrl } from './ClaimRewardCtrl'
import { BY_MAIL } from './rewardsService'
import type { RewardDetail, RewardOrder } from './rewardsService'

const reward = { id: 2, name: 'Gift Card', points: 500 } as RewardDetail
const order = (id: number) => ({ id, reward: { name: reward.name } }) as RewardOrder
const refusal = new ApiError(500, { status: 500, data: {}, config: { url: '', method: 'POST', params: {} } })

// Each row gives the orders added after the page has opened, the errors the post throws, the
// number of posts expected and the failure text expected.
test.each([
  ['is sent once', [], [], 1, undefined],
  ['that another window has sent meanwhile is not sent again', [order(2)], [], 0, expect.stringContaining('already')],
  ['that has worked after all is not sent again', [], [refusal], 1, expect.stringContaining('already')],
])('a claim %s', async (_, meanwhile, failures, sent, failure) => {
  const { rewardsService } = Orvia.services
  vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  vi.spyOn(rewardsService, 'getRewardClaimDetail').mockResolvedValue({ reward_type: BY_MAIL, email: 'a@sample.test' })
  vi.spyOn(rewardsService, 'getRewardDetails').mockResolvedValue(reward)
  // Order 1 has the reward's name but is there from the start, so it must not pass for a new
  // claim. Order 9 checks that an order without a reward does no harm.
  const orders = [order(1), { id: 9, reward: null } as RewardOrder]
  vi.spyOn(rewardsService, 'getRewardHistory').mockImplementation(async () => [...orders])
  // The order is stored before the error is thrown, like a claim that worked although its answer
  // was a failure.
  const claim = vi.spyOn(rewardsService, 'claimReward').mockReset().mockImplementation(async () => {
    orders.push(order(3))
    for (const error of failures) throw error
  })
  // The controller reads the current scope while it is set up, so it has to run inside one.
  const vm = effectScope().run(() => ClaimRewardCtrl(Orvia.services, { params: { rewardId: 2 } }))!
  await flushPromises()
  // Has to come after the flush: by then the controller has taken its first look at the history,
  // and these orders count as new.
  orders.push(...meanwhile)
  await vm.send()
  if (failures.length) await vm.send()
  expect([claim.mock.calls.length, vm.claiming.failure]).toEqual([sent, failure])
})
