import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import '@/services'
import { VaccineTrackerCtrl } from './VaccineTrackerCtrl'

test('a dose that was just entered isn’t offered once more while the list is on its way', async () => {
  const getImmunizationDoses = vi.fn(() => new Promise(() => {})).mockResolvedValueOnce([])
  const vm = effectScope().run(() => VaccineTrackerCtrl({
    ...Orvia.services, mixPanelService: { trackEvent() {} }, modalService: { open: () => ({ result: Promise.reject(new Error('dismissed')) }) },
    clinicalSummaryService: { getImmunizationChoices: async () => [{ id: 1 }], getArmChoices: async () => [] },
    dodirUPIService: { getImmunizationCategories: async () => [{ id: 1, name: OV_CONSTANTS.IMMUNIZATION_CATEGORY_COVID }], getImmunizationDoses },
  } as never))!
  await flushPromises()
  expect(vm.doses.data?.empty).toBe(3)
  vm.open(0)
  await flushPromises()
  expect(getImmunizationDoses).toHaveBeenCalledTimes(2)
  expect(vm.doses.data).toBeUndefined()
})
