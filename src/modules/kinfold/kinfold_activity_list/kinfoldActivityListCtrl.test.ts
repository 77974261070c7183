import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import '../kinfoldService'
import { kinfoldActivityListCtrl } from './kinfoldActivityListCtrl'

test('whoever opens the page at their family finds those who have joined since the last time', async () => {
  const { kinfoldService, userInteractionService } = Orvia.services
  Orvia.rootScope.isMobileView = true
  let joined = 1
  vi.spyOn(kinfoldService, 'getKinfoldInviteUpdatesCount').mockImplementation(async () => ({ updates_count: joined }) as never)
  vi.spyOn(kinfoldService, 'resetKinfoldInviteUpdatesCount').mockImplementation(async () => { joined = 0 })
  vi.spyOn(kinfoldService, 'getActivityList').mockResolvedValue([])
  vi.spyOn(kinfoldService, 'getAgeOfConsent').mockResolvedValue(13)
  vi.spyOn(userInteractionService, 'openExplainerModal').mockResolvedValue(null)
  const members = [{ first_name: 'Ben' }]
  vi.spyOn(kinfoldService, 'getKinfoldMembers').mockImplementation(async () => [...members] as never)
  vi.spyOn(kinfoldService, 'clearKinfoldPromises').mockImplementation(() => { members[1] = { first_name: 'Cora' } })

  const { scope, vm } = runController(kinfoldActivityListCtrl, { params: { tab: 'family' } })
  await vi.waitFor(() => expect((vm as kinfoldActivityListCtrl).lists.family.data).toHaveLength(2))
  await vi.waitFor(() => expect(joined).toBe(0))
  scope.stop()
})
