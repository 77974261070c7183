/*
 * Checks the rules for a second dose: whether it can be booked, from which day on, and where a
 * booked one leads. The clock stands at 2021-03-10 before each test, since the results depend on
 * today.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { router } from '@/core/router'
import '@/services'
import { nextOfSecondDose } from './doses/nextOfSecondDose'
import { VaccineDosesCtrl } from './doses/VaccineDosesCtrl'
import { earliestDay } from './modals/schedule_vaccine/vaccineTimes'

beforeEach(() => { vi.useFakeTimers({ now: new Date('2021-03-10T12:00:00') }) })

// 'arrived' alone isn't enough: the day of the slot must have come as well. March 11 is after
// today, so that row still waits.
test.each([
  ['there was no first one', undefined, 'wait'],
  ['the first one was given today', { slot: '2021-03-10T09:00:00Z', appointment_status: 'arrived' }, 'book'],
  ['somebody has checked in too early', { slot: '2021-03-11T09:00:00Z', appointment_status: 'arrived' }, 'wait'],
  ['the first one was missed', { slot: '2021-03-01T09:00:00Z', appointment_status: 'no_show' }, 'refuse'],
  ['the first one is still to come', { slot: '2021-03-20T09:00:00Z', appointment_status: 'confirmed' }, 'wait'],
])('the second dose when %s', (_, doseOne, next) => {
  expect(nextOfSecondDose(doseOne)).toBe(next)
})

// From March 1, Moderna's 28 days lead to March 29 and Pfizer's 21 to March 22. An offset of 19
// gives March 20. An offset of 2 would give March 3, which is over, so today counts. A null offset
// falls back to the 21 days.
test.each([
  ['Moderna', {}, '2021-03-29'], ['Pfizer', {}, '2021-03-22'], ['Pfizer', { pfizer_offset: 19 }, '2021-03-20'],
  ['Pfizer', { pfizer_offset: 2 }, '2021-03-10'], ['Pfizer', { pfizer_offset: null }, '2021-03-22'],
])('the second dose of %s with %o is given from %s on, and never in the past', (vaccineType, settings, day) => {
  expect(earliestDay({ vaccineType, firstApptSlot: '2021-03-01T14:00:00Z' }, settings).format('YYYY-MM-DD')).toBe(day)
})

test('a second dose that is booked opens, though no more of them are booked now', async () => {
  const services = {
    commonUtils: { updateMixpanelText() {} }, mixPanelService: { trackEvent() {} }, dynamicSettingsService: { memberDynamicSettings: async () => ({}) },
    appointmentsService: { getVaccineStatus: async () => ({ dose_two: { id: 7 } }) }, covidVaccineUtils: { isCovidVaccineEnabled: async () => false },
  }
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue({} as never)
  const vm = effectScope().run(() => VaccineDosesCtrl(services as never))!
  // `checkStatusAndProceed` reads the loaded status. Before it arrives, the booked dose would be
  // unknown and the test would take another path.
  await vi.waitFor(() => expect(vm.status.data).toBeDefined())
  await vm.checkStatusAndProceed('dose-2')
  expect(go.mock.lastCall?.slice(0, 2)).toEqual(['appointment_details', expect.objectContaining({ appointmentId: 7 })])
})
