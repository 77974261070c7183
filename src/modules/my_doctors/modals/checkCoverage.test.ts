/*
 * Walks the coverage dialog's controller through its screens with stubbed services: an insurer is
 * chosen first, then one of its plans. The steps build on one another, as all of them act on the
 * same controller and the same call log.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { Services } from '@/core/orvia'
import { CheckCoverageModalCtrl } from './CheckCoverageModalCtrl'

/**
 * Ids follow the position, so Silver is 3. A comes twice to show that an insurer is listed once.
 */
const plans = [['A', 'Gold'], ['B', 'Basic'], ['A', 'Silver']].map(([insurance_payor, insurance_plan], index) => ({ id: index + 1, insurance_payor, insurance_plan }))

test('a plan is checked as soon as it is chosen, and the covered place is named', async () => {
  const checkInsuranceCoverage = vi.fn(async () => ({ is_covered: true, practice_locations: [7, 4] }))
  const close = vi.fn()
  const vm = CheckCoverageModalCtrl({
    doctorsService: { checkInsuranceCoverage }, reziRireService: { getProviderInsurance: async () => plans },
  } as unknown as Services, {
    id: 38, name: 'Bayside', isFacility: true, modalInstance: { close } as never,
    places: [{ practice_location_id: 4, name: 'Elm Street' }, { practice_location_id: 7, name: 'Southside ', city: 'HOOVER' }],
  })
  await flushPromises()
  const choose = async (screen: typeof vm.screen, row: number) => {
    vm.screen = screen
    const shown = vm.rows.map(({ insurance_payor, insurance_plan }) => insurance_plan ?? insurance_payor)
    vm.choose(vm.rows[row]!)
    await flushPromises()
    return shown
  }
  expect(await choose('insuranceProvider', 0)).toEqual(['A', 'B'])
  expect(checkInsuranceCoverage).not.toHaveBeenCalled()

  // Row 1 of A's plans is Silver. Its first check fails and `goOn` repeats it, hence two equal
  // calls for plan 3.
  checkInsuranceCoverage.mockRejectedValueOnce(new Error('No answer'))
  expect(await choose('policyType', 1)).toEqual(['Gold', 'Silver'])
  void vm.goOn()
  await flushPromises()
  expect(checkInsuranceCoverage.mock.calls).toEqual([[{ practice: 38, insurance: 3 }], [{ practice: 38, insurance: 3 }]])
  // Location 7 comes first in the answer, so it gives the name, although 4 is first in `places`.
  // The dialog stays open.
  expect([vm.answer.data, close.mock.calls.length]).toEqual([{ isCovered: true, name: 'Southside, Hoover' }, 0])

  // Another insurer has other plans.
  await choose('insuranceProvider', 1)
  expect([vm.chosen.id, vm.answer.data]).toEqual([undefined, undefined])
})
