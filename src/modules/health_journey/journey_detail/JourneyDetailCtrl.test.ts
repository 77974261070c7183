/*
 * Checks that the journey page keeps its default permissions when the member's settings fail to
 * load, so that the goal from the journey's targeted reward still shows.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { JourneyDetailCtrl } from './JourneyDetailCtrl'

test('a goal and its points show though the settings can\'t be read', async () => {
  const { dynamicSettingsService, journeysService } = Orvia.services
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockRejectedValue(new Error())
  // `clientFeatures` reports its failure as a `status` in a resolved value, not by rejecting.
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({ status: 500 })
  vi.spyOn(journeysService, 'getCurrentStageChallenges').mockResolvedValue({ results: [] })
  vi.spyOn(journeysService, 'getLevelDetail').mockResolvedValue({
    current_level: 1, current_stage: 1, stages_per_level: 4, current_points: 20, targeted_reward: { id: 2, name: 'Mat', points: 50 },
  })
  const vm = effectScope().run(() => JourneyDetailCtrl(Orvia.services, { params: { journeyId: 7 } }))!
  await flushPromises()
  // 20 comes from `current_points`, 50 from the points of the targeted reward.
  expect(vm.goal).toMatchObject({ achieved: 20, target: 50 })
  expect(vm.permissions.points_permission).toBe(true)
})
