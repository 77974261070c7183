/*
 * Runs the map and parking flow with the real location service, map service and dialog and page
 * controllers, while the phone's wayfinding, the parking requests, the dialogs and the router's
 * `go` are mocks. The mocks are registered once, as the module loads, and shared, so a test steers
 * them by giving `wayfinding` or `placeService` another answer. Time is faked: promises are
 * started, often with `void`, and then the clock is advanced to let polling and delays pass.
 * Effect scopes play the part of a page or dialog, and stopping one stands for leaving it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { latest } from '@/core/latest'
import type { WayfindingAnswer } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { isSendingFrom } from '@/core/sending/sending'
import { GozioExploreCtrl } from './explore/GozioExploreCtrl'
import './gozioLocationService'
import './gozioMapService'
import { IndoorMapCtrl } from './indoor_map/IndoorMapCtrl'
import { getDirection } from './location_detail/directions'
import { GozioDestinationReachedModalCtrl } from './modals/GozioDestinationReachedModalCtrl'
import { ParkingSpotModalCtrl } from './modals/ParkingSpotModalCtrl'
import type { SavedParking } from './placeRecords'

/**
 * `parent_site_id` equals the `placeId` of `location` below, so by default the phone stands on the
 * campus to which this map belongs.
 */
const details = { name: 'Lakeview', places_json: '[]', default_place_id: '43', parent_site_id: 'lakeview', locations: [] }
const location = { isOnSite: true, placeId: 'lakeview', isInParkingArea: true }
/**
 * The coordinates lie outside the range of real latitudes and longitudes, so they can't pass for a
 * position on the ground.
 */
const wayfinding = {
  getLocation: vi.fn(async () => location), getGeoLocation: async () => ({ lat: '-200', lon: '-200' }), showMap: vi.fn(), saveParkingSpot: vi.fn(),
}
const openErrorModal = vi.fn()
/**
 * The promise stays pending, like a dialog that nobody closes; tests look only at the arguments of
 * the calls.
 */
const openMapsModal = vi.fn((..._where: unknown[]) => new Promise(() => {}))
/**
 * No navigation takes place, so `router.globals.current` changes only where a test sets it.
 */
const go = vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)

const saveParking = vi.fn(async (_form: FormData) => ({ place_id: 'p' }))
Orvia.service('deviceService', () => ({ isMobileApp: true, ready: Promise.resolve({ on: () => () => {}, wayfinding }) }) as never)
Orvia.service('commonUtils', () => ({ getCurrentLanguageCode: () => 'en', getTranslatedTitle: () => '', openErrorModal, openMapsModal }) as never)
const deleteParking = vi.fn(async () => {})
/**
 * The default error has no `status`. Tests that need a certain answer queue it with one of the
 * `Once` methods, after which this one applies again.
 */
const getParking = vi.fn((): Promise<SavedParking> => Promise.reject(new Error('There is none.')))
const placeService = { getIndoorMapDetails: async () => details, getParking, saveParking, deleteParking }
Orvia.service('placeService', () => placeService as never)
Orvia.service('mixPanelService', () => ({ trackEvent() {} }) as never)
Orvia.service('appStorage', () => ({ get: () => undefined, remove() {} }) as never)
const dismissAll = vi.fn()
const open = vi.fn()
Orvia.service('modalService', () => ({ dismissAll, open }) as never)
const { services } = Orvia

beforeEach(() => { vi.useFakeTimers() })
// The services live as long as the module, so the location service has to forget what a test left
// in it. `clearAllMocks` empties the records of calls but keeps implementations: what
// `mockImplementation` or `mockRejectedValue` set in one test still holds in the next until it is
// replaced.
afterEach(() => {
  services.gozioLocationService.forget()
  vi.clearAllMocks()
  vi.useRealTimers()
})

test('a map that was cancelled is opened once more, and then says that it failed', async () => {
  // Rejects for good, not once: the second attempt has to fail as well, or no error would be
  // shown. Hence two maps, one error dialog and one change of page.
  wayfinding.showMap.mockRejectedValue({ error: 'Cancelled' })
  await services.gozioMapService.startGozioApp(details)
  expect([wayfinding.showMap.mock.calls.length, openErrorModal.mock.calls.length, go.mock.calls.length]).toEqual([2, 1, 1])
})

test.each<[event: string, answer: WayfindingAnswer]>([
  ['back from saving the parking spot', { action: 'back', type: 'saveParkingSpot' }],
  ['a return to the app without a result', { action: 'resume' }],
])('%s leaves members where they were', async (_, given) => {
  // The map reports what the member did through the callback in its second argument, here before
  // its own promise resolves.
  wayfinding.saveParkingSpot.mockImplementation(async (_options, answer: (answer: WayfindingAnswer) => void) => answer(given))
  await services.gozioMapService.startGozioAppWithSaveParking(details)
  expect(go).not.toHaveBeenCalled()
})

test('what members choose on the map lies under no dialog', async () => {
  wayfinding.saveParkingSpot.mockImplementation(async (_options, answer: (answer: WayfindingAnswer) => void) => answer({ action: 'search' }))
  await services.gozioMapService.startGozioAppWithSaveParking(details)
  // `dismissAll` has to run as well as `go`, or the `explore` page would open beneath the dialog
  // from which the map was started.
  expect([dismissAll.mock.calls.length, go.mock.lastCall![0]]).toEqual([1, 'explore'])
})

test('back from the map its page is gone, and the phone\'s own Back doesn\'t open it again', async () => {
  wayfinding.showMap.mockImplementation(async (_options, answer: (answer: WayfindingAnswer) => void) => answer({ action: 'back' }))
  await services.gozioMapService.startGozioApp(details)
  // The third argument of `go` holds the options. With `replace` the new page takes over the
  // history entry of the map page instead of adding one, so Back finds no map page to return to.
  expect(go.mock.lastCall![2]).toMatchObject({ location: 'replace' })
})

test('whoever has left the map isn\'t moved when the phone can\'t tell where it is', async () => {
  const { current } = router.globals
  wayfinding.showMap.mockImplementation(async (_options, answer: (answer: WayfindingAnswer) => void) => answer({ action: 'navigate', placeId: '43' }))
  // `setTimeout` hands its third argument to `fail`, so the look-up rejects with that object 500
  // ms after it began.
  wayfinding.getLocation.mockImplementationOnce(() => new Promise((_, fail) => { setTimeout(fail, 500, { error: 'No signal' }) }))
  await services.gozioMapService.startGozioApp(details)
  await vi.advanceTimersByTimeAsync(3200)
  // Proves that the look-up has begun before the page changes. Its failure follows within 500 ms,
  // so the 1000 ms below are enough for it to arrive on the other page.
  expect(wayfinding.getLocation).toHaveBeenCalledOnce()
  router.globals.current = { name: 'dashboard' }
  await vi.advanceTimersByTimeAsync(1000)
  // Put back before the assertion, so that a failing one doesn't leave `dashboard` to later tests.
  router.globals.current = current
  expect([go.mock.calls.length, openErrorModal.mock.calls.length]).toEqual([0, 0])
})

test('a campus is the same one whether its id comes as a number or as text', async () => {
  // The phone answers with the number 43 and the place names its campus as the text '43'. A strict
  // comparison would find two campuses and not lead to `indoor_map`.
  wayfinding.getLocation.mockResolvedValueOnce({ ...location, placeId: 43 as never })
  const place = { id: 1, name: 'Chapel', has_indoor_navigation: true, parent_site: { place_id: '43' } }
  await getDirection(services, place, '7', latest())
  expect(go.mock.lastCall!.slice(0, 2)).toEqual(['indoor_map', expect.objectContaining({ placeId: '7' })])
})

const modalInstance = { result: Promise.resolve(), close() {}, dismiss() {} }
const place = { id: 1, name: 'Chapel' }
test.each<[dialog: string, press: () => unknown]>([
  ['parking', () => ParkingSpotModalCtrl(services, { modalInstance }).ways[0]!.act()],
  ['arrival', () => GozioDestinationReachedModalCtrl(services, { locationDetail: place, directionService: { getDirection() {} }, modalInstance })
    .saveParking('lakeview')],
])('the %s dialog may be closed while its map is on the way, which then opens no more', async (_, press) => {
  // The parking dialog builds its ways from the last known location. With no campus and no saved
  // spot the list is empty, and `ways[0]` would be undefined; after this look-up the first way is
  // to save the location.
  void services.gozioLocationService.startLocationPolling()
  await vi.advanceTimersByTimeAsync(100)
  const dialog = effectScope()
  dialog.run(press)
  // Both dialogs send this request with `isQuestion`, so it doesn't count as something being saved
  // that should keep the dialog open.
  expect(isSendingFrom(dialog)).toBe(false)
  dialog.stop()
  await vi.advanceTimersByTimeAsync(100)
  expect(wayfinding.saveParkingSpot).not.toHaveBeenCalled()
})

test('a map that was on its way opens over no other page', async () => {
  const page = effectScope()
  page.run(() => IndoorMapCtrl(services, { params: { placeId: '43' } }))
  // One turn of the microtask queue lets the controller start, but the page is gone before the map
  // could open.
  await Promise.resolve()
  page.stop()
  await vi.advanceTimersByTimeAsync(100)
  expect(wayfinding.showMap).not.toHaveBeenCalled()
})

test('two taps show the way once, and none to whoever has left', async () => {
  const page = effectScope()
  // Created inside the scope, so that it ends with the page, and shared by all taps, so that a
  // newer tap replaces the one before.
  const newest = page.run(() => latest())!
  const place = { id: 1, name: 'Chapel', locations: [{ latitude: 1, longitude: 2, location_type: 'both' }] }
  const tap = () => void getDirection(services, place, '43', newest)
  tap()
  tap()
  await vi.advanceTimersByTimeAsync(100)
  expect(openMapsModal.mock.calls.map((where) => where.slice(0, 2))).toEqual([[1, 2]])
  tap()
  page.stop()
  await vi.advanceTimersByTimeAsync(100)
  // Counts from the start of the test: still the one call of the first two taps, so the third
  // added none.
  expect(openMapsModal).toHaveBeenCalledOnce()
})

test('the phone is asked by one chain at a time, which tells only what is new and ends when nobody looks', async () => {
  const heard = vi.fn()
  const stop = Orvia.listen('gozioLocationUpdated', heard)
  void services.gozioLocationService.startLocationPolling()
  void services.gozioLocationService.startLocationPolling()
  await vi.advanceTimersByTimeAsync(25_000)
  // Two starts give 3 look-ups in 25 seconds, not 6. Only the first is announced, since the later
  // ones find the same `location`.
  expect([wayfinding.getLocation.mock.calls.length, heard.mock.calls.length]).toEqual([3, 1])
  // A single stop is enough although polling was started twice, as there is one chain and no count
  // of its users.
  services.gozioLocationService.stopLocationPolling()
  await vi.advanceTimersByTimeAsync(25_000)
  expect(wayfinding.getLocation).toHaveBeenCalledTimes(3)
  stop()
})

test('a parking spot goes out with six digits, and not at all without a campus', async () => {
  await services.gozioLocationService.saveParkingSpot({ placeId: 'p', x: 12.3456789, y: 5 })
  expect([saveParking.mock.calls.length, openErrorModal.mock.calls.length]).toEqual([0, 1])
  await services.gozioLocationService.saveParkingSpot({ siteId: 'lakeview', placeId: 'p', x: '12.3456789' as never, y: 5 })
  // Form data holds text. 12.3456789 is rounded to '12.345679', even if it arrives as text, and 5
  // is padded to '5.000000'. `toEqual` also rules out further fields.
  expect(Object.fromEntries(saveParking.mock.calls[0]![0])).toEqual({ site_id: 'lakeview', place_id: 'p', x: '12.345679', y: '5.000000' })
})

test('a parking spot that was cleared elsewhere is gone here, too, and one that could not be cleared stays', async () => {
  const { gozioLocationService } = services
  await gozioLocationService.saveParkingSpot({ siteId: 'lakeview', placeId: 'p' })
  deleteParking.mockRejectedValueOnce({ status: 500 })
  await expect(gozioLocationService.deleteParking()).rejects.toEqual({ status: 500 })
  expect(gozioLocationService.getCurrentLocationData().parkingSpot).toMatchObject({ placeId: 'p' })
  // 404 says that the server has no spot any more, which is what clearing was meant to reach, so
  // the call resolves and the local copy goes. After the 500 above the spot may still exist, so it
  // stays.
  deleteParking.mockRejectedValueOnce({ status: 404 })
  await gozioLocationService.deleteParking()
  expect(gozioLocationService.getCurrentLocationData().parkingSpot).toBeNull()
})

test('a late answer brings no cleared parking spot back', async () => {
  const { gozioLocationService } = services
  await gozioLocationService.saveParkingSpot({ siteId: 'lakeview', placeId: 'p' })
  // The answer is asked for before the spot is cleared and arrives 500 ms later. By then it is
  // outdated and has to be dropped.
  getParking.mockImplementationOnce(() => new Promise((answer) => { setTimeout(answer, 500, { place_id: 'p' }) }))
  void gozioLocationService.startLocationPolling()
  await gozioLocationService.deleteParking()
  await vi.advanceTimersByTimeAsync(1000)
  expect(gozioLocationService.getCurrentLocationData().parkingSpot).toBeNull()
})

test('a parking spot that was cleared on another phone is gone here, too, but none because the line broke', async () => {
  const { gozioLocationService } = services
  await gozioLocationService.saveParkingSpot({ siteId: 'lakeview', placeId: 'p' })
  // The order matters: -1, a request without an answer, has to leave the spot in place so that the
  // 404 has something to remove.
  for (const [status, isThere] of [[-1, true], [404, false]] as const) {
    getParking.mockRejectedValueOnce({ status })
    void gozioLocationService.startLocationPolling()
    await vi.advanceTimersByTimeAsync(100)
    expect(!!gozioLocationService.getCurrentLocationData().parkingSpot).toBe(isThere)
  }
})

test('whoever has left the campus is asked once about their parking spot, and not about what a cleared photo leaves behind', async () => {
  Orvia.service('gozioService', () => ({ getPlaceGroupList: async () => [] }) as never)
  Orvia.service('doctorsService', () => ({}) as never)
  Orvia.service('locationFactory', () => ({ getLocation: (_: unknown, failed: () => void) => failed() }) as never)
  const left = { site_id: 'bayside', place_id: 'p' }
  const asked = []
  // In turn: a record with neither place nor photo, a spot on the campus where the member is, a
  // spot on another campus, and the same one again. `asked` notes the running total of dialogs, so
  // [0, 0, 1, 1] means that only the third visit opened one.
  for (const parking of [{ site_id: 'bayside', image: '' }, { ...left, site_id: 'lakeview' }, left, left]) {
    getParking.mockResolvedValueOnce(parking)
    const page = effectScope()
    page.run(() => GozioExploreCtrl(services, { params: {} }))
    await vi.advanceTimersByTimeAsync(100)
    page.stop()
    asked.push(open.mock.calls.length)
  }
  expect(asked).toEqual([0, 0, 1, 1])
})
