/*
 * Checks that the tracker loads its doses again after the dose dialog closes and after a running
 * send gets through. `open` builds the controller with stubbed services; its modal stub rejects at
 * once, as if the dialog had been dismissed.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import '@/services'
import { VaccineTrackerCtrl } from './VaccineTrackerCtrl'

const open = (getImmunizationDoses: () => Promise<unknown>) => effectScope().run(() => VaccineTrackerCtrl({
  ...Orvia.services, mixPanelService: { trackEvent() {} }, modalService: { open: () => ({ result: Promise.reject(new Error('dismissed')) }) },
  clinicalSummaryService: { getImmunizationChoices: async () => [{ id: 1 }], getArmChoices: async () => [] },
  dodirUPIService: { getImmunizationCategories: async () => [{ id: 1, name: 'Vacunas contra la COVID-19' }], getImmunizationDoses },
} as never))!

test('a dose that was just entered isn’t offered once more while the list is on its way', async () => {
  // The first load finds no doses and the second stays pending, which keeps the reload on its way
  // for the checks below.
  const getImmunizationDoses = vi.fn(() => new Promise(() => {})).mockResolvedValueOnce([])
  const vm = open(getImmunizationDoses)
  await flushPromises()
  expect(vm.doses.data?.empty).toBe(3)
  vm.open(0)
  await flushPromises()
  expect(getImmunizationDoses).toHaveBeenCalledTimes(2)
  expect(vm.doses.data).toBeUndefined()
})

test('a dose that arrives after the list was opened shows as given', async () => {
  const given: object[] = []
  let arrive!: () => void
  // This send is already running when the controller is built, and `arrive` ends it.
  void sending(() => '').send(() => new Promise<void>((arrived) => { arrive = arrived }))
  // Copies the list for each request, so the later push can't show up without a new load.
  const vm = open(async () => [...given])
  await flushPromises()
  expect(vm.doses.data?.given).toHaveLength(0)
  given.push({ id: 1, date: '2026-12-19', immunization: { immunization_id: 1 } })
  arrive()
  await flushPromises()
  expect(vm.doses.data?.given).toHaveLength(1)
})
