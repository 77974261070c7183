/*
 * Opens profiles through one helper and checks what follows from the member's actions: favorite
 * marks, retried record status, booking links and picking a provider for another screen. The
 * helper stubs the services first and then runs the controller, since loading begins with it.
 * Tests that need permissions or a way back set them before they call the helper. The scope is
 * shared, so that it can be stopped after each test.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { encodeWayBack } from '@/core/wayBack'
import '@/areas'
import '@/services'
import { DoctorProfileCtrl } from './DoctorProfileCtrl'

const { $featureFlags, doctorsService, dynamicSettingsService, mixPanelService, modalService, profileService, userInteractionService } = Orvia.services
/**
 * Starts as an empty scope so that the cleanup has something to stop even if a test fails before
 * `open` replaces it.
 */
let scope = effectScope()
// The spies sit on services shared by all tests here, so one left in place would carry its answers
// and calls into the next.
afterEach(() => {
  scope.stop()
  vi.restoreAllMocks()
})

const provider = { id: 24, user: { full_name: 'Dr. Tilley' }, specialities: null }
/**
 * The lab's own id and its parent's differ, so the event shows which of them was used: 7, not 38.
 */
const lab = { id: 38, name: 'Tarn Laboratory', is_lab: true, parent_organization: 7 }
const urgentCare = { id: 39, name: 'Southside Urgent Care' }
const PARENT = 'Providers - Care Provider Profile - '

/**
 * The kind of page follows from the record: one with a `name` opens as a facility with its id as
 * text, any other as a doctor. The status request fails unless a test changes that later. `more`
 * is spread last and can replace the id.
 */
async function open(record: { id?: number, name?: string }, flags: object, more: object = {}) {
  vi.spyOn($featureFlags, 'fetchedFeatureFlags', 'get').mockReturnValue(flags)
  vi.spyOn(doctorsService, 'doctorProfile').mockResolvedValue(record as never)
  vi.spyOn(doctorsService, 'facilityDetail').mockResolvedValue(record as never)
  vi.spyOn(doctorsService, 'mrcStatus').mockRejectedValue(new Error())
  vi.spyOn(doctorsService, 'mark').mockResolvedValue({})
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({ general_settings: { enable_call_to_schedule: true } } as never)
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({} as never)
  vi.spyOn(userInteractionService, 'openExplainerModal').mockResolvedValue(undefined as never)
  scope = effectScope()
  const vm = scope.run(() => DoctorProfileCtrl(Orvia.services, { params: { ...'name' in record ? { facilityId: String(record.id) } : { doctorId: record.id }, ...more } }))!
  await flushPromises()
  return vm
}

// Each row lists the event for setting the mark and then the one for removing it. The id differs
// in type as well: providers and the lab have numbers, while urgent care beside the second search
// has the text '39', as in the address.
test.each([
  ['a provider', false, provider, [[`${PARENT}Favorited Facility`, { providerId: 24 }], [`${PARENT}Unfavorited Facility`, { providerId: 24 }]]],
  ['a lab, by its organisation', false, lab, [[`${PARENT}Favorited Facility`, { providerId: 7 }], [`${PARENT}Unfavorited Facility`, { providerId: 7 }]]],
  ['a provider, beside the second search', true, provider, [[`${PARENT}Favorited Facility`, undefined], ['Provider Removed Favorite']]],
  ['urgent care, beside the second search', true, urgentCare, [
    [`${PARENT}Favorited Location`, { providerId: '39' }], [`${PARENT}Unfavorited Location`, { providerId: '39' }],
  ]],
])('what analytics learn of the mark of %s', async (_, useProviderSearchService, record, events) => {
  const track = vi.spyOn(mixPanelService, 'trackEvent').mockReturnValue()
  const vm = await open(record, { useProviderSearchService })
  // The clicks are kept apart by a flush, so the second starts from the finished mark and removes
  // it.
  vm.toggleFavorite()
  await flushPromises()
  vm.toggleFavorite()
  await flushPromises()
  expect(track.mock.calls).toEqual(events)
})

test('whom only the search knows can be called, and has no records here', async () => {
  // Without an id of the platform there is nothing to look records up by, so the sections stay
  // empty while the client's features still load.
  const vm = await open({ ...provider, id: undefined }, { useProviderSearchService: true })
  expect([vm.features.enable_call_to_schedule, vm.records.sections]).toEqual([true, {}])
})

// The record says 9 miles and its only place says 2, so the result shows which was read: 9 without
// the second search, 2 with it.
test.each([[false, 9], [true, 2]])('how far a provider is, beside the second search (%s) by the nearest place', async (useProviderSearchService, miles) => {
  const vm = await open({ ...provider, miles: 9, practice_locations: [{ practice_location_id: 1, miles: 2 }] } as typeof provider, { useProviderSearchService })
  expect(vm.details!.distance).toBe(miles)
})

test('records whose status fails to come can be asked for again', async () => {
  const vm = await open(provider, {})
  expect([vm.recordsStatus!.error, vm.records.sections]).toEqual([expect.any(Error), {}])
  // `open` has already put a spy here, so its answer can be swapped without spying again. This has
  // to come after `open`, which would set the failure anew.
  vi.mocked(doctorsService.mrcStatus).mockResolvedValue({
    physicians: { 24: { accumulated_status: 1, location_mrc_support_map: [], is_connected: true, is_mychart_enabled: false } }, practices: {},
  })
  await vm.recordsStatus!.load()
  // A successful second load has to clear the old error as well as fill the sections.
  expect([vm.recordsStatus!.error, Object.keys(vm.records.sections)]).toEqual([undefined, expect.arrayContaining(['medicalRecords'])])
})

test.each([true, false])('a link opens the booking for whoever may book: %s', async (all) => {
  const book = vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)
  // Reading is permitted in both rows; `all` alone decides whether the link opens a dialog.
  Orvia.rootScope.kinfoldSectionPermissions = { scheduling: { read: true, all } } as never
  await open(provider, {}, { openBookAppointmentModal: true })
  expect(book.mock.calls.length).toBe(all ? 1 : 0)
})

test.each([{}, { mrcABTesting: true }])('whoever is picked goes to the screen that waits, though they were a favorite before: %o', async (flags) => {
  Orvia.rootScope.kinfoldSectionPermissions = { doctors: { read: true, all: true } } as never
  const waiting = { back: 'medications', successState: 'medications', params: {} }
  // The ways back are nested: the profile leads to the search, and the search leads to the
  // medications screen that waits for a choice. Picking has to find the inner one.
  router.globals.params = { params: encodeWayBack({ back: 'find_a_doctor', params: { params: encodeWayBack(waiting) } }) } as never
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue({} as never)
  const vm = await open(provider, flags)
  expect(vm.isPicking).toBe(true)
  vm.select()
  await flushPromises()
  // Exactly one move, straight to 'medications'; passing through the search on the way would count
  // as a second.
  expect([go.mock.calls.length, go.mock.lastCall?.[0]]).toEqual([1, 'medications'])
})
