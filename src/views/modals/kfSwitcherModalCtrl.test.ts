import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type { KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'
import { kfSwitcherModalCtrl } from './kfSwitcherModalCtrl'

test('whoever acts for a member whose profile can\'t be read finds the way back to their own account, and to the family', async () => {
  // With members already stored, the switcher has no need to ask for the list, so no stub for that
  // request is given.
  kinfoldMembers.set(['alma', 'cora', 'dan'].map((username) => ({ username }) as KinfoldSwitchChoice))
  const vm = kfSwitcherModalCtrl({
    appStorage: { get: () => ({ uuid: 'cora' }) }, commonUtils: { getExpectedExceptionStatusCodes: () => [] },
    dynamicSettingsService: { memberDynamicSettings: async () => ({ member_permissions: { kinfold_permission: true } }) },
    kinfoldService: { getKinfoldTerm: async () => 'Circle' }, profileService: { getProfile: () => Promise.reject(new Error('403')) },
  } as never, {} as never)
  // The profile's error has no status and no status is expected here, so `apiError` is set. The
  // settings still arrive, and "cora", the acting member, is kept out of the list of others.
  await vi.waitFor(() => expect(vm.ajaxLoading).toBe(false))
  expect([vm.apiError, vm.hasKinfold, vm.currentMember?.username, vm.members.map(({ username }) => username)])
    .toEqual([true, true, 'cora', ['alma', 'dan']])
})

test.each([['a day before the 18th birthday', 1, 1], ['on it', 0, 0]])('the reminder for a child %s', async (_, daysLeft, dialogs) => {
  const open = vi.fn()
  const vm = kfSwitcherModalCtrl({
    appStorage: { get: () => undefined }, commonUtils: { getExpectedExceptionStatusCodes: () => [] }, modalService: { open },
    dynamicSettingsService: { memberDynamicSettings: async () => ({}) }, kinfoldService: { getKinfoldTerm: async () => 'Circle' },
    profileService: { getProfile: async () => ({}) },
  } as never, { modalInstance: { close() {} } as never })
  // One day left puts the 18th birthday on tomorrow, so the child is still a minor. With none left
  // it is today, and the member's page opens instead of the dialog.
  const invitee_date_of_birth = moment().subtract(18, 'years').add(daysLeft, 'days').format('YYYY-MM-DD')
  await vm.remind({ relation_category: OV_CONSTANTS.KINFOLD_CHILDREN_RELATION, invitee_date_of_birth, kinfold_invitee_id: 4 } as KinfoldSwitchChoice)
  expect(open).toHaveBeenCalledTimes(dialogs)
})

test('what is pressed is reported, whether or not the member then stays with what they have typed', async () => {
  // The rejected result stands for a member who chooses to stay.
  const openNavigationModal = vi.fn(() => ({ result: Promise.reject(new Error('stays')) }))
  Orvia.service('commonUtils', () => ({ openNavigationModal }) as never)
  const trackEvent = vi.fn()
  const logout = vi.fn()
  // The question about typed input lives in this scope. Stopping the scope later takes it away, so
  // that it can't reach other tests.
  const typed = effectScope()
  typed.run(() => askToLeave(() => true))
  const vm = kfSwitcherModalCtrl({
    accountsService: { logout }, appStorage: { get: () => undefined }, dynamicSettingsService: { memberDynamicSettings: async () => ({}) },
    kinfoldService: { getKinfoldSectionPermissions: () => ({}), getKinfoldTerm: async () => 'Circle' },
    mixPanelService: { trackEvent }, profileService: { getProfile: async () => ({}) },
  } as never, {} as never)
  // The event text contains the term, so the press has to wait until the term is there.
  await vi.waitFor(() => expect(vm.kinfoldTerm).toBe('Circle'))
  await vm.selectMember({ status: 'ACTIVE' } as KinfoldSwitchChoice)
  await vm.ways.find(({ id }) => id === 'logout')!.open()
  typed.stop()
  expect(trackEvent.mock.calls.flat()).toEqual(['My Account - My Account - Clicked Circle Member', 'My Account - Logout - Clicked Logout'])
  // Each of the two presses asked once, and the refusal kept the logout from running.
  expect([openNavigationModal.mock.calls.length, logout.mock.calls.length]).toEqual([2, 0])
})
