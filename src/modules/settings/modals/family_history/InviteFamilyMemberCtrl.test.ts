/*
 * Checks that saving an edited relative keeps an e-mail address which the family tree lacks and
 * only the detail request returns.
 */
import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import { InviteFamilyMemberCtrl } from './InviteFamilyMemberCtrl'

test('an invitation goes to the address that only the relative\'s own record has', async () => {
  const henry = { id: 1, first_name: 'Henry', last_name: 'Fenwick' }
  const email = 'henry@sample.test'
  const updateFamilyMember = vi.fn(async () => {})
  Orvia.service('familyMemberService', () => ({
    getRelationChoices: async () => ({ choices: [{ id: 2, display_text: 'Father' }] }), updateFamilyMember,
    // The two answers differ on purpose: the tree gives Henry without an address, the detail adds
    // it.
    getFamilyHistoryTree: async () => ({ father: henry }), getFamilyMemberDetail: async () => ({ ...henry, email }),
  }) as never)
  vi.spyOn(router.stateService, 'reload').mockResolvedValue({} as never)
  Orvia.service('commonUtils', () => ({ showSuccessToast() {} }) as never)
  const { vm } = runController(InviteFamilyMemberCtrl, {
    familyMember: { ...henry, email }, relationFamily: 1, updateFamilyMember: true, modalInstance: { close() {} },
  } as never) as { vm: InviteFamilyMemberCtrl }
  // The relation is set once the choices have loaded, in the same step that records the opening
  // values, so saving earlier would have nothing to compare with.
  await vi.waitFor(() => expect(vm.form.relation).toBeTruthy())
  vm.form.lastName = 'Fenton'
  await vm.save(true)
  // The new last name shows that the member's edit survives the merge as well.
  expect(updateFamilyMember).toHaveBeenCalledWith(expect.objectContaining({ last_name: 'Fenton', email }), 1)
})
