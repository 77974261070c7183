/*
 * Runs the summary's controller with stubbed services and checks what the page keeps, drops or
 * still shows when a request fails, hangs or isn't permitted. The tests share the registry of
 * services and the rights on the root scope. The first one registers the stubs, and the later ones
 * replace single methods on them or set new rights, so their order matters. Each test starts its
 * own controller and stops its scope at the end.
 */
import { shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import '@/shared/commonUtils/later'
import ClinicalSummary from './clinical_summary.vue'
import { ClinicalSummaryCtrl } from './ClinicalSummaryCtrl'

test('when the block of a new record can\'t be asked for anew, the others stay until it can', async () => {
  // Without the right to read labs, the controller requests neither lab results nor client
  // features, so the bare stubs below suffice.
  Orvia.rootScope.kinfoldSectionPermissions = { ...sectionPermissions({}, true), labs: { read: false, all: false } }
  const ask = vi.fn().mockResolvedValue({ summary: { vitals: [] } })
  Orvia.service('clinicalSummaryService', () => ({
    getClinicalSummaryOverview: ask, getSensitiveDataHiddenBannerFlag: () => false,
  }) as never)
  Orvia.service('myHealthService', () => ({ provideGeneralIntro: () => new Promise(() => {}) }) as never)
  for (const name of ['healthIDService', 'profileService', 'familyMemberService', 'MfConnect'] as const) Orvia.service(name, () => ({}) as never)
  vi.spyOn(Orvia.services.dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  const { scope, vm } = runController(ClinicalSummaryCtrl, { params: {} })
  const page = vm as ClinicalSummaryCtrl
  await vi.waitFor(() => expect(page.blocks.length).toBeGreaterThan(0))

  // Only the next request fails. While 'vitals' is noted as reloading, the controller answers the
  // failure with the summary it already has and marks that kind as outdated. The second reload
  // succeeds and clears the mark.
  ask.mockRejectedValueOnce(new Error('offline'))
  await page.reload('vitals')
  expect([page.blocks.length > 0, page.outdated]).toEqual([true, 'vitals'])
  await page.reload('vitals')
  expect(page.outdated).toBeUndefined()
  // A reload with other filters must not keep the old blocks.
  ask.mockRejectedValueOnce(new Error('offline'))
  // Without a type nothing is noted as reloading, so the error is passed on instead of being
  // replaced by the old summary.
  await page.reload()
  expect(page.blocks).toEqual([])
  scope.stop()
})

// `isFiltered` belongs to the loaded records and not to the filter fields, so it changes only when
// a new answer arrives.
test('what a filter hides isn\'t told as missing before the records without it are there', async () => {
  const ask = vi.spyOn(Orvia.services.clinicalSummaryService, 'getClinicalSummaryOverview')
    .mockResolvedValue({ summary: { vitals: [] } } as never)
  const { scope, vm } = runController(ClinicalSummaryCtrl, { params: {} })
  const page = vm as ClinicalSummaryCtrl
  // The filter panel is closed, so the controller's watcher reloads as soon as the day is set.
  page.filters.startDate = moment()
  await vi.waitFor(() => expect(page.summary!.data?.isFiltered).toBe(true))
  // A promise that never settles holds the next reload in its loading state, where the earlier
  // records can still be examined.
  ask.mockReturnValue(new Promise(() => {}))
  page.resetFilters()
  await vi.waitFor(() => expect(page.summary!.isLoading).toBe(true))
  expect(page.summary!.data!.isFiltered).toBe(true)
  scope.stop()
})

// A flag of null makes the controller ask for the profile. Its rejection becomes undefined, and
// the load then leaves the flag undecided instead of failing.
test('the summary shows though the profile can\'t be read, which only tells of hidden data', async () => {
  const { clinicalSummaryService, profileService } = Orvia.services
  // These stubs must be in place before the controller starts, because it reads the flag once at
  // the beginning to decide whether the profile is needed.
  Object.assign(clinicalSummaryService, {
    getClinicalSummaryOverview: async () => ({ summary: { vitals: [] } }), getSensitiveDataHiddenBannerFlag: () => null,
  })
  Object.assign(profileService, { getProfile: () => Promise.reject(new Error('lost')) })
  const { scope, vm } = runController(ClinicalSummaryCtrl, { params: {} })
  await vi.waitFor(() => expect((vm as ClinicalSummaryCtrl).blocks.length).toBeGreaterThan(0))
  scope.stop()
})

test('a helper who may see nothing of the summary but labs still gets to the documents', () => {
  const { KINFOLD_READ_PERMISSION, SECTIONS_MAP } = OV_CONSTANTS
  // These rights replace those of the earlier tests, and the controller reads them while it is set
  // up.
  Orvia.rootScope.kinfoldSectionPermissions = sectionPermissions({ [SECTIONS_MAP.labs]: KINFOLD_READ_PERMISSION }, false)
  const { scope, vm } = runController(ClinicalSummaryCtrl, { params: {} })
  // The controller runs outside a mounted app here, so the template gets its `$t` and `$rootScope`
  // from the mocks.
  const page = shallowMount(ClinicalSummary, {
    props: { vm: vm as ClinicalSummaryCtrl }, global: { mocks: { $t: translate, $rootScope: Orvia.rootScope } },
  })
  expect(page.findAll('button').map((button) => button.text())).toContain('Medical Documents')
  scope.stop()
})
