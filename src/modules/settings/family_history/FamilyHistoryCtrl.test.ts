/*
 * Checks that a relative's details open their dialog only if no form was opened while they were
 * loading.
 */
import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import { FamilyHistoryCtrl } from './FamilyHistoryCtrl'

test('details that arrive late don\'t lie over a form that was opened meanwhile', async () => {
  // Resolver of the latest details request, so that the loop decides when the answer arrives.
  let answer!: (detail: object) => void
  Orvia.service('familyMemberService', () => ({
    getFamilyHistoryTree: async () => ({}), getFamilyMemberDetail: () => new Promise((resolve) => { answer = resolve }),
  }) as never)
  Orvia.service('profileService', () => ({ getProfile: async () => ({}) }) as never)
  Orvia.service('myHealthService', () => ({ provideGeneralIntro: async () => {} }) as never)
  // The result never settles, so no dialog closes and no editing follows from one.
  const open = vi.spyOn(Orvia.services.modalService, 'open').mockReturnValue({ result: new Promise(() => {}), close() {}, dismiss() {} })
  const { scope, vm } = runController(FamilyHistoryCtrl, { params: {} })
  const { addMember, openMember } = vm as FamilyHistoryCtrl
  const settled = () => new Promise((next) => { setTimeout(next) })

  // The spy counts across both rounds: the first opens just the form, the second adds the details
  // dialog, which makes 2.
  for (const [isOvertaken, dialogs] of [[true, 1], [false, 2]] as const) {
    openMember('FATHER', { id: 1, first_name: 'Henry', last_name: 'Fenwick' })
    await settled()
    if (isOvertaken) addMember()
    answer({ first_name: 'Henry', race: [] })
    await settled()
    expect(open).toHaveBeenCalledTimes(dialogs)
  }
  scope.stop()
})
