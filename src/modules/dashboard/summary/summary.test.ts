/*
 * Checks the summary in two ways: the pure functions in figures with plain numbers, and the
 * mounted dashboard with stubbed services. The mounted test runs as one story, in which a failed
 * load is repeated, a challenge is opened, the page reloads with other figures and the right to
 * points is withdrawn. Its steps build on each other through the root scope and the queued
 * answers, so their order matters.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { translate } from '@/core/texts/texts'
import { behaviours } from '@/shared/behaviours'
import '@/shared/filters/dates'
import '@/shared/filters/numbers'
import '@/shared/filters/texts'
import '@/shared/filters/toTitleCase'
import Dashboard from '@/views/directives/dashboard.vue'
import type { DashboardDetails } from '../dashboardService'
import { financialsOf, programOf } from './figures'

const program = (completed_challenges_count?: number, total_challenges?: number): DashboardDetails => ({
  programs: { dashboard_visible_programs: [{ program_name: 'Sleep', completed_challenges_count, total_challenges }] },
})

// The last two rows guard the empty cases: no challenges, given as 0 or left out, means no
// progress and not complete.
test.each([
  [3, 4, 75, false], [4, 4, 100, true], [0, 0, 0, false], [undefined, undefined, 0, false],
])('%s of %s challenges', (completed, total, progress, isComplete) => {
  expect(programOf(program(completed, total))).toMatchObject({ progress, isComplete })
})

test('the insurer knows better than the summary, and a plan without a maximum has no progress', () => {
  const paid = { out_of_pocket_paid: 100, max_out_of_pocket: 1_000 }
  expect(financialsOf(paid)).toMatchObject({ amount: 100, progress: 10 })
  // 500.5 of 2002 is a quarter, hence 25, although the summary alone would give 10. The figures
  // are text, so this also covers their conversion.
  expect(financialsOf(paid, { individual_out_of_pocket_progress: '500.5', individual_max_out_of_pocket: '2002' }))
    .toMatchObject({ amount: 500.5, progress: 25 })
  // An amount with a currency sign is read as 100, and without a maximum the progress stays 0.
  expect(financialsOf({ out_of_pocket_paid: '$100.00' as never })).toMatchObject({ paid: 100, progress: 0 })
})

test('a member without the right to claims sees the rest, reads again what failed, and goes on in their journey', async () => {
  const right = { all: true, read: true }
  // There is no entry for claims, which is what keeps getClaimsAndFinancials from being called
  // further down.
  Orvia.rootScope.kinfoldSectionPermissions = { journeys: right, myFitness: right } as never
  // The first answer fails, so the page offers "try again", and the answers after it succeed.
  const getDetails = vi.fn<() => Promise<DashboardDetails>>().mockRejectedValueOnce(new Error('400'))
    .mockResolvedValue({ ...program(3, 4), has_current_plan: false, challenge: { id: 4 } })
  const getClaimsAndFinancials = vi.fn()
  const neighbours = {
    claimsFinancialsService: { getClaimsAndFinancials },
    dashboardService: { getDetails },
    dodirUPIService: {
      // The null source checks that such an entry is skipped and the types of the next one still
      // show.
      getDodirUPISources: () => Promise.resolve({ connected_sources: [{ source: null }, { source: { wellness_types: ['blood sugar'] } }] }),
    },
    dynamicSettingsService: { memberDynamicSettings: () => Promise.resolve({ member_info: { health_journey_id: 7 } }), forgetFailures() {} },
    myHealthService: { getHealthDetails: () => Promise.resolve({ source_count: 1 }) },
  }
  // The stubs have to be registered before mounting, as the controller takes its services when it
  // is set up.
  for (const [name, service] of Object.entries(neighbours)) Orvia.service(name as 'dashboardService', () => service as never)

  const mocks = { $t: translate, $filters: Orvia.filters, $rootScope: Object.assign(Orvia.rootScope, { imagesUrls: {} }) }
  const shown = mount(Dashboard, { global: { mocks, plugins: [behaviours] } })
  await flushPromises()
  await shown.get('#try-again').trigger('click')
  await flushPromises()
  expect(shown.text()).toMatch(/75 %.*1 Device.*Blood Sugar.*connect your insurance provider/s)
  expect(getClaimsAndFinancials).not.toHaveBeenCalled()

  const go = vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)
  await shown.findAll('button').find((button) => button.text() === 'Complete Now')!.trigger('click')
  // The 7 comes from the dynamic settings, the 4 from the challenge in the details.
  expect(go).toHaveBeenCalledWith('challenge_details', expect.objectContaining({ journeyId: 7, challengeId: 4 }), expect.anything())

  // The out-of-pocket maximum isn't known.
  getDetails.mockResolvedValueOnce({ out_of_pocket_paid: 420 })
  // The watcher needs a change to true, so the property goes to false first. The reload then picks
  // up the answer with 420.
  for (const isPageLoaded of [false, true]) await shown.setProps({ isPageLoaded })
  await flushPromises()
  // "View" follows the amount directly, so no maximum is shown in between.
  expect(shown.text()).toMatch(/Financials\s*paid \$420\.00\s*View/)

  expect(shown.text()).toContain('0 pts')
  // Points were visible while the permission was not set at all. An explicit false hides them
  // without a reload.
  Orvia.rootScope.memberPermissions = { points_permission: false }
  await flushPromises()
  expect(shown.text()).not.toContain('pts')
})
