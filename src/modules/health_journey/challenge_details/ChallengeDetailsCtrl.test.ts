/*
 * Checks that a challenge confirmed by hand loses its button at once, without waiting for the
 * second read. The first read gives an open challenge and one action; pressing it must empty the
 * list while the next read is still pending.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import type { MemberStageChallenge } from '../journeysService'
import { ChallengeDetailsCtrl } from './ChallengeDetailsCtrl'

// With the right granted, `actionsOf` offers the button for completion by hand.
vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))
vi.mock('@/core/rest/rewards', () => ({ announceChallenges: () => {} }))

test('what was confirmed by hand is not offered again while the page is read anew', async () => {
  const { dynamicSettingsService, journeysService } = Orvia.services
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockRejectedValue(new Error())
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({})
  // Method 104 is completion by hand. The challenge has no video, so the button isn't disabled.
  const open = { id: 5, level: 1, stage: 1, challenge: { name: 'Walk', completion_method: 104 } } as MemberStageChallenge
  const read = vi.spyOn(journeysService, 'getMemberStageChallengeDetail').mockResolvedValueOnce(open)
  vi.spyOn(journeysService, 'completeManualChallenge').mockResolvedValue({ ...open, completed_date: '2027-01-05' })
  const vm = effectScope().run(() => ChallengeDetailsCtrl(Orvia.services, { params: { challengeId: 5, journeyId: 1 } }))!
  await flushPromises()
  expect(vm.actions.length).toBe(1)

  // This promise never settles, so the list can only be emptied by the answer to
  // `completeManualChallenge`.
  read.mockReturnValue(new Promise(() => {}))
  await vm.actions[0]!.act()
  await flushPromises()
  // Two reads: the first load, and the one begun after the completion.
  expect([vm.actions, read.mock.calls.length]).toEqual([[], 2])
})
