/*
 * Checks which figures the claims and financials screen shows, and that trouble with its side
 * requests does not hide them. `open` creates the controller with stubbed services, lets a test
 * replace single calls, and waits until loading is over. The later tests set the clock, because a
 * plan's dates depend on the current day.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { ClaimsFinancialsCtrl } from './ClaimsFinancialsCtrl'

vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))

async function open(failing: object) {
  // One object stands in for six services, so a test replaces a call by its name alone, whichever
  // service it belongs to. `clientFeatures` never answers by default, so the screen must finish
  // loading without it.
  const calls = {
    getClaimsAndFinancials: async () => ({}), getMemberPayor: async () => ({ payor: 'Linden' }), getTodosList: async () => ({ incomplete_task: [] }),
    getProfile: async () => ({ member_payor: { id: 31 } }), getPayor: () => true, trackEvent() {}, clientFeatures: () => new Promise(() => {}), ...failing,
  }
  const vm = effectScope().run(() => ClaimsFinancialsCtrl({
    commonUtils: Orvia.services.commonUtils, claimsFinancialsService: calls, dynamicSettingsService: calls, mixPanelService: calls,
    onboardingService: calls, payorService: calls, profileService: calls,
  } as never, { params: {} }))!
  await flushPromises()
  await vi.waitUntil(() => !vm.isLoading)
  // Lets work that only starts after loading settle, too.
  await flushPromises()
  return vm
}
/**
 * Returns a function, so the rejected promise arises only when the screen makes the call.
 */
const fail = (status: number) => () => Promise.reject(new ApiError(status, { data: {}, config: {} } as never))

// Only a failure of the figures themselves may be told. Progress is expected exactly where no
// failure is, so a screen with both or neither fails the test.
test.each([
  ['show while the to-do list is overloaded', { getTodosList: fail(503) }, false],
  ['show before the to-do list has come', { getTodosList: () => new Promise(() => {}) }, false],
  ['show where nothing is left to do', { getTodosList: async () => ({ incomplete_task: [] }) }, false],
  ['show without the insurer\'s name while its record is overloaded', { getMemberPayor: fail(503) }, false],
  ['say so when they fail themselves', { getClaimsAndFinancials: fail(503) }, true],
])('the figures %s', async (_, failing, isTold) => {
  const vm = await open(failing)
  expect([!!vm.failure, !!vm.progress]).toEqual([isTold, !isTold])
})

// A plan from March 1, 2024 ends its first year on February 28, 2025 and still runs at 23:00 that
// day. One hour later the second year counts, which ends in 2026. A plan that starts in 2027 shows
// the end of its first year.
test.each([
  ['on the last day of its first year', '2025-02-28T23:00', '2024-03-01', 'February 28, 2025'], ['a day later', '2025-03-01T00:00', '2024-03-01', 'February 28, 2026'],
  ['that has yet to begin', '2025-03-01T00:00', '2027-01-01', 'December 31, 2027'],
])('a plan without an end ends with the year that runs now: %s', async (_, now, effective_date, end) => {
  // Only `Date` is faked, so the timers and promises that `open` waits for run as usual.
  vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] })
  const vm = await open({ getClaimsAndFinancials: async () => ({ member_plan_info: [{ id: 1, effective_date }] }) })
  expect(vm.plan?.end).toBe(end)
  vi.useRealTimers()
})

// The clock stands at March 1, 2025. A plan that has begun shows that day, and one that begins the
// day after shows none.
test.each([['2025-01-01', '03/01/25'], ['2025-03-02', false]])('a plan from %s shows what was paid until %s', async (effective_date, until) => {
  vi.useFakeTimers({ now: new Date('2025-03-01T09:00'), toFake: ['Date'] })
  const vm = await open({ getClaimsAndFinancials: async () => ({ member_plan_info: [{ id: 1, effective_date, end_date: '2025-12-31' }] }) })
  expect(vm.plan?.until).toBe(until)
  vi.useRealTimers()
})

const ofFamily = { family_financials: { family_in_max_deductible: '3,000.00' } }
// The member's own figures come before those of the family. Amounts may be numbers or texts with a
// comma, and a '0' as text must not count as a figure.
test.each([
  ['the member\'s own', { ...ofFamily, individual_financials: { individual_in_max_deductible: 1500 } }, 'Individual'],
  ['those of the family alone', ofFamily, 'Family'],
  ['the same, with zeros for two persons', { ...ofFamily, two_person_financials: { two_person_in_max_deductible: '0' } }, 'Family'],
])('the first figures that there are show: %s', async (_, answer, category) => {
  expect((await open({ getClaimsAndFinancials: async () => answer })).category).toBe(category)
})
