import { expect, test, vi } from 'vitest'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type { KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'
import { kfSwitcherModalCtrl } from './kfSwitcherModalCtrl'

test('whoever acts for a member whose profile can\'t be read finds the way back to their own account', async () => {
  kinfoldMembers.set(['alma', 'cora', 'dan'].map((username) => ({ username }) as KinfoldSwitchChoice))
  const vm = kfSwitcherModalCtrl({
    appStorage: { get: () => ({ uuid: 'cora' }) }, commonUtils: { getExpectedExceptionStatusCodes: () => [] },
    dynamicSettingsService: { memberDynamicSettings: async () => ({}) }, kinfoldService: { getKinfoldTerm: async () => 'Circle' },
    profileService: { getProfile: () => Promise.reject(new Error('403')) },
  } as never, {} as never)
  await vi.waitFor(() => expect(vm.ajaxLoading).toBe(false))
  expect([vm.apiError, vm.currentMember?.username, vm.members.map(({ username }) => username)]).toEqual([true, 'cora', ['alma', 'dan']])
})
