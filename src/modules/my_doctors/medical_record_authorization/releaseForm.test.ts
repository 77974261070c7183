/*
 * Runs the form's controller on mocked services and checks what gets sent, for whom, and where the
 * form leads afterwards. The answers about family and profile are set once for the file, those
 * about locations and the release by the tests themselves. Where a single location is offered, the
 * form ticks it, so such tests add just a signature before they call `authorize`.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { isTypedAtStake } from '@/core/askToLeave'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import '../doctorsService'
import { MedicalRecordAuthorizationCtrl } from './MedicalRecordAuthorizationCtrl'

const { commonUtils, doctorsService, kinfoldService, mixPanelService, profileService } = Orvia.services
// An empty list will do: `presetSigner` waits for this call but takes the relation from
// `getUserRelation`.
vi.spyOn(kinfoldService, 'getKinfoldSwitchChoices').mockResolvedValue([])
vi.spyOn(profileService, 'getProfile').mockResolvedValue({ user: {} } as never)
vi.spyOn(kinfoldService, 'getKinfoldRelationshipChoices').mockResolvedValue([
  { id: 5, display_text: 'Son', category: 'Children' }, { id: 2, display_text: 'Wife', category: 'Spouse' }, { id: 9, display_text: 'Friend', category: 'Others' },
] as never)

// 2 is expected for 'Children', 3 for 'Spouse', and 4 for 'Others', an unknown relation or none.
// The last row repeats the first with `isLate`: the relation is then missing from `rootScope` and
// is read after the switch choices have loaded.
test.each([['son', 2], ['Wife', 3], ['Friend', 4], ['Neighbour', 4], [undefined, 4], ['son', 2, true]])(
  'whoever acts for their %s signs as %i, for the one location that is left', async (relation, signer, isLate = false) => {
    Orvia.rootScope.currentUserRelation = isLate ? undefined : relation
    vi.spyOn(commonUtils, 'getUserRelation').mockReturnValue(relation)
    vi.spyOn(doctorsService, 'getDoctorAuthDetails').mockResolvedValue([{
      full_name: 'Lena Ortiz', locations: [31, 32, 33].map((id) => ({ id, address: '', connection_possible: id === 32 })),
    }])
    // Never settles, so the test ends at the request and nothing navigates. That is also why
    // `authorize` isn't awaited below.
    const authorize = vi.spyOn(doctorsService, 'authorizeLocations').mockReturnValue(new Promise(() => {}))
    const vm = runController(MedicalRecordAuthorizationCtrl, { params: { providerId: 7 } }).vm as MedicalRecordAuthorizationCtrl
    await flushPromises()
    vm.signature = 'data:image/png;base64,abc='
    void vm.authorize()
    await flushPromises()
    // Looks at the last call only, so calls left from earlier rows don't matter.
    expect(authorize).toHaveBeenLastCalledWith({ location_list: [32], signature: 'abc=', authorized_by: signer })
  })

test('a renewed release isn’t signed for another location than the member has ticked', async () => {
  const offering = (...ids: number[]) => [{
    full_name: 'Lena Ortiz', locations: ids.map((id) => ({ id, address: '', connection_possible: true })),
  }]
  // The first answer opens the form, the second one serves the reload in `checkAgain`.
  vi.spyOn(doctorsService, 'getDoctorAuthDetails').mockResolvedValueOnce(offering(31, 32)).mockResolvedValueOnce(offering(32))
  // `mockClear` drops the calls of the rows above, since this test counts them.
  const authorize = vi.spyOn(doctorsService, 'authorizeLocations').mockClear().mockReturnValue(new Promise(() => {}))
  const vm = runController(MedicalRecordAuthorizationCtrl, { params: { providerId: 7, reAuthorize: true } }).vm as MedicalRecordAuthorizationCtrl
  await flushPromises()
  // Two locations are on offer and none is preselected, so 31 is ticked by hand.
  Object.assign(vm, { signature: 'data:image/png;base64,abc=', locations: [31] })
  await vm.authorize()
  expect(authorize).not.toHaveBeenCalled()
  // The first press dropped 31 and left 32 ticked as the only one on offer. This one needs no
  // further reload and sends it.
  void vm.authorize()
  await flushPromises()
  expect(authorize).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ location_list: [32] }))
})

test('a release that was signed though its answer was lost leads on, and analytics hear of it once', async () => {
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  const track = vi.spyOn(mixPanelService, 'trackEvent')
  const provider = { full_name: 'Lena Ortiz', locations: [{ id: 31, address: '', connection_possible: true }] }
  // The empty second answer is the one `findSigned` reads: 31 is no longer open, so the release
  // counts as arrived.
  vi.spyOn(doctorsService, 'getDoctorAuthDetails').mockResolvedValueOnce([provider]).mockResolvedValueOnce([])
  vi.spyOn(doctorsService, 'authorizeLocations').mockRejectedValueOnce({ status: 0 })
  const vm = runController(MedicalRecordAuthorizationCtrl, { params: { providerId: 7 } }).vm as MedicalRecordAuthorizationCtrl
  await flushPromises()
  vm.signature = 'data:image/png;base64,abc='
  await vm.authorize()
  expect(go.mock.lastCall?.[0]).toBe('portal_doctors_list')
  // Compares the complete list of calls, so an event sent twice would fail here as well as a
  // missing one.
  expect(track.mock.calls.filter(([event]) => event.endsWith('Clicked Authorize')))
    .toEqual([[expect.anything(), { isFacility: false, providerId: 7, physicianPracticeLocations: [31] }]])
  // Gives the next test a fresh spy; it compares every recorded navigation and would otherwise
  // find this one too.
  go.mockRestore()
})

test('"Back" leads into no form that was signed or has nothing left to sign, and asks nothing', async () => {
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  const detail = vi.spyOn(doctorsService, 'getDoctorAuthDetails')
  const provider = (connection_possible: boolean) => [{ full_name: 'Lena Ortiz', locations: [{ id: 31, address: '', connection_possible }] }]
  vi.spyOn(doctorsService, 'authorizeLocations')
    .mockResolvedValue({ connections_authorized: [5], new_connections_count: 1, connection_already_established: false })

  detail.mockResolvedValue(provider(true))
  const { scope, vm } = runController(MedicalRecordAuthorizationCtrl, { params: { providerId: 7 } })
  await flushPromises()
  Object.assign(vm as object, { signature: 'data:image/png;base64,abc=' })
  expect(isTypedAtStake()).toBe(true)
  await (vm as MedicalRecordAuthorizationCtrl).authorize()
  expect(isTypedAtStake()).toBe(false)
  // Ends the first form's watchers, so that they don't run alongside the second form.
  scope.stop()

  // The only location can't be connected, so `load` returns none and the form leaves by itself,
  // without a press.
  detail.mockResolvedValue(provider(false))
  runController(MedicalRecordAuthorizationCtrl, { params: { providerId: 7 } })
  await flushPromises()
  // Checks the pages in order with their history option. 'replace' in both rows means that neither
  // form stays behind in the history.
  expect(go.mock.calls.map(([page, , options]) => [page, options?.location])).toEqual([
    ['portal_doctors_list', 'replace'], ['doctor_profile', 'replace'],
  ])
})
