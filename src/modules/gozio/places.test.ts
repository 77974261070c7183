/*
 * Checks what the explore and places pages make of raw data: opening hours, distances, lists from
 * the server, the phone's position and links. The first tests call plain functions with fixed
 * input; the later ones run whole controllers in an effect scope, with services replaced through
 * `Orvia.service`. Such replacements stay registered after a test, so each test sets up those it
 * relies on.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import type { PlaceHours } from './placeDetail'
import './gozioService'
import { GozioExploreCtrl } from './explore/GozioExploreCtrl'
import { todaysHours } from './explore/todaysHours'
import { scheduleOf, todayAt } from './location_detail/schedule'
import type { PlaceQuery } from './placeRecords'
import { PlacesCtrl } from './places/PlacesCtrl'
import { devicePosition, measured, realAddress, whereabouts } from './whereabouts'

/**
 * Without a zone these are read as local time, so the weekday is the same on every machine.
 */
const SUNDAY = '2027-01-03T10:00:00'
const MONDAY = '2027-01-04T10:00:00'
/**
 * Sunday comes first: closed, then five days from 8:00 to 17:00, then Saturday from 9:00 to 12:00.
 */
const week: PlaceHours = [false, ...Array.from({ length: 5 }, () => [[800, 1700]] as [number, number][]), [[900, 1200]]]
const lunch: [number, number][] = [[800, 1200], [1300, 1730]]
afterEach(() => { vi.useRealTimers(); vi.restoreAllMocks() })

// Equal days in a row become one range, and closed days get no row. The week is listed from
// Monday, so Sunday comes last although it is first in the data. With a lunch break the last
// closing time counts: 1730 gives 5:30 PM. Missing hours, or a day with an empty list, say
// nothing, which differs from 'Closed Today'.
test.each<[string, PlaceHours | null, string[], string | undefined]>([
  [SUNDAY, week, ['Monday - Friday 8:00 AM - 5:00 PM', 'Saturday 9:00 AM - 12:00 PM'], 'Closed Today'],
  [MONDAY, week, ['Monday - Friday 8:00 AM - 5:00 PM', 'Saturday 9:00 AM - 12:00 PM'], 'Open until 5:00 PM today'],
  [MONDAY, Array(7).fill(true), [], 'Always Open'],
  [MONDAY, [true, lunch, false, false, false, false, false], ['Monday 8:00 AM - 12:00 PM, 1:00 PM - 5:30 PM', 'Sunday Always Open'], 'Open until 5:30 PM today'],
  [MONDAY, [], [], undefined],
  [MONDAY, null, [], undefined],
  [MONDAY, [false, []], [], undefined],
])('on %s, %j opens %j', (now, hours, rows, today) => {
  vi.useFakeTimers({ now: new Date(now) })
  expect(scheduleOf(hours).map(({ days, times }) => `${days} ${times}`)).toEqual(rows)
  expect(todayAt(hours)).toBe(today)
})

test('a list says until when a place is open today, and nothing of a closed one', () => {
  vi.useFakeTimers({ now: new Date(MONDAY) })
  // On this Monday index 1 counts: `lunch` ends at 1730, `true` is open all day, and `false` gives
  // an empty text, as do missing hours.
  expect([todaysHours([false, lunch]), todaysHours([false, true]), todaysHours([true, false]), todaysHours()])
    .toEqual(['Open until 5:30 pm', 'Open 24 hours', '', ''])
})

test('places that the phone has measured come first, by number, whatever their kind', () => {
  const place = (place_id: string, distance: string | null, distanceInFeet?: number) => ({ place_id, name: place_id, distance, distanceInFeet })
  // A measured 0 doesn't count as measured, so '0 ft' is sorted by its distance of 1, before 3 and
  // 12. Compared as text, '12' would come before '3'. The place without any distance is last.
  const sorted = [place('unknown', null), place('far', '12'), place('12.5 ft', '9', 12.5), place('near', '3'), place('3 ft', '9', 3), place('0 ft', '1', 0)]
    .sort(Orvia.services.gozioService.placeComparator)
  expect(sorted.map(({ name }) => name)).toEqual(['3 ft', '12.5 ft', '0 ft', 'near', 'far', 'unknown'])
})

/**
 * Whatever path is asked for, the same `get` answers.
 */
const answerBy = (get: () => Promise<unknown>) =>
  Orvia.service('Divurodarez', () => ({ headers: {}, one: () => ({ inBackground: () => ({ get }) }) }) as never)

test('lists of places and their groups may come as null, or hold it', async () => {
  const get = vi.fn(async (): Promise<unknown> => null)
  answerBy(get)
  const { gozioService } = Orvia.services
  expect([(await gozioService.getPlaceList({})).results, await gozioService.getPlaceGroupList()]).toEqual([[], []])
  // `mockResolvedValueOnce` covers this one call; the entry that is null has to drop out of the
  // results.
  get.mockResolvedValueOnce({ results: [null, { place_id: '1' }] })
  expect((await gozioService.getPlaceList({})).results).toEqual([{ place_id: '1' }])
})

test('a search for places fails with the answer itself', async () => {
  const response = { status: 404, data: {}, config: { url: '', method: 'GET', params: {} } }
  answerBy(() => Promise.reject(new ApiError(404, response)))
  // `toBe` asks for the very object inside the `ApiError`, not for the error or a copy.
  await expect(Orvia.services.gozioService.locationSearch({})).rejects.toBe(response)
})

test('on a campus what is nearer than 500 feet reads in feet', async () => {
  // 499.996 is below the limit before it is rounded, so it still reads '500.00' in feet, while 500
  // itself doesn't. Numbers may come as text, and -1 stands for an unknown distance in either
  // form.
  const feet: Record<string, number | string> = { near: 499.996, text: '12.5', edge: 500, unknown: -1, unknownText: '-1' }
  const getDistance = async ({ placeId }: { placeId: string }) => ({ distance: feet[placeId], weightedDistance: feet[placeId] })
  Orvia.service('deviceService', () => ({ isMobileApp: true, ready: Promise.resolve({ wayfinding: { getDistance } }) }) as never)
  const places = Object.keys(feet).map((place_id) => ({ place_id, name: place_id }))
  const shown = await measured(places, { latitude: 1, onsite_id: 'lakeview' }, () => true)
  expect(shown.map((place) => place.feet)).toEqual(['500.00', '12.50', undefined, undefined, undefined])
})

test('places are listed though the maps never tell where the phone is, nor how far they are', async () => {
  vi.useFakeTimers()
  // Neither resolves nor rejects, so only a time limit in the code under test can get past it.
  const silent = () => new Promise<never>(() => {})
  Orvia.service('deviceService', () => ({ isMobileApp: true, ready: Promise.resolve({ wayfinding: { getLocation: silent, getDistance: silent } }) }) as never)
  Orvia.service('locationFactory', () => ({ getLocation: (found: PositionCallback) => found({ coords: { latitude: 33.5, longitude: -86.8 } } as never) }) as never)
  const shop = { place_id: '1', name: 'Gifts' }
  // Started but not awaited: the fake clock has to move first, or the wait would never end. The
  // position then comes from `locationFactory`, and the shop is listed without a distance.
  const listed = whereabouts().then((at) => Promise.all([at, measured([shop], { ...at, onsite_id: 'lakeview' }, () => true)]))
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await listed).toEqual([{ latitude: 33.5, longitude: -86.8 }, [shop]])
})

test('the next order of places answers what the box says: neither what was cleared or found before, nor without what is typed', async () => {
  const getPlaceList = vi.fn(async (_: PlaceQuery) => ({ count: 1, results: [{ place_id: '1', name: 'Gifts' }] }))
  const services = {
    gozioService: { getPlaceList }, commonUtils: { getTranslatedTitle: () => '' }, mixPanelService: { trackEvent() {} },
    deviceService: { hideKeyboard() {} }, locationFactory: { getLocation: (_: unknown, failed: () => void) => failed() },
    modalService: { open: () => ({ result: Promise.resolve({ sortBy: 'alphabetical' }) }) },
  }
  for (const [name, service] of Object.entries(services)) Orvia.service(name as 'gozioService', () => service as never)
  router.globals.current = { name: 'places' }
  // The controller runs in a scope, as it would on its page.
  const vm = effectScope().run(() => PlacesCtrl(Orvia.services, { params: {} } as never))!

  vm.search = 'gift'
  vm.find()
  await vi.waitFor(() => expect(getPlaceList.mock.lastCall![0].search).toBe('gift'))
  // The box is emptied without a new search. Choosing an order has to read the box, not the last
  // query, so `search` is undefined instead of 'gift'.
  vm.search = ''
  await vm.chooseOrder()
  await vi.waitFor(() => expect(getPlaceList.mock.lastCall![0]).toMatchObject({ search: undefined, sort: 'alphabetical' }))
  // Waits for a row, so that the empty list further down proves that the rows were removed and not
  // that none had arrived.
  await vi.waitFor(() => expect(vm.places.rows).toHaveLength(1))
  // Typed, but not searched for: the new order has to take 'cafe' along and drop the old rows at
  // once, before the answer is there.
  vm.search = 'cafe'
  await vm.chooseOrder()
  expect(vm.places.rows).toEqual([])
  await vi.waitFor(() => expect(getPlaceList.mock.lastCall![0].search).toBe('cafe'))
})

test('providers go on until all that were counted are there, and each opens by the id of its own record', async () => {
  // The outer id differs from that of the record inside, 107 and 7 for the first, so the test can
  // tell which one opens the profile.
  const own = (id: number) => ({ id: id + 100, is_practice: false, result_object: { id, user: { full_name: `Dr. ${id}` } } })
  const doctorSearch = vi.fn(async ({ page }: { page: number }) => ({ count: 3, results: page === 1 ? [own(7), own(8)] : [own(9)] }))
  const go = vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)
  const services = {
    doctorsService: { doctorSearch }, commonUtils: { getTranslatedTitle: () => '' }, mixPanelService: { trackEvent() {} },
    deviceService: { hideKeyboard() {} }, locationFactory: { getLocation: (_: unknown, failed: () => void) => failed() },
    gozioService: { getPlaceList: async () => ({ count: 0, results: [] }) },
  }
  for (const [name, service] of Object.entries(services)) Orvia.service(name as 'gozioService', () => service as never)
  router.globals.current = { name: 'favorites' }
  const { openProvider, providers } = effectScope().run(() => GozioExploreCtrl(Orvia.services, { params: {} } as never))!
  await vi.waitFor(() => expect(providers.rows).toHaveLength(2))
  await providers.more()
  // The first page brings 2 of the 3 that were counted, so the list goes on; the second brings the
  // last one and completes it.
  expect([providers.rows.length, providers.isComplete]).toEqual([3, true])
  openProvider(providers.rows[2]!)
  // The third row has the outer id 109, but the profile needs the 9 of its `result_object`.
  expect(go.mock.lastCall!.slice(0, 2)).toEqual(['doctor_profile', expect.objectContaining({ doctorId: 9 })])
})

test('whoever leaves the question for their position open waits once, and is asked in earnest again once they allow it', async () => {
  vi.useFakeTimers()
  // Never calls back, like a question for permission that is left open.
  const getLocation = vi.fn()
  Orvia.service('locationFactory', () => ({ getLocation }) as never)
  // Tells whether a new request for the position has settled within the given time, be it with a
  // position or without.
  const isKnownAfter = async (time: number) => {
    const known = vi.fn()
    void devicePosition().then(known)
    await vi.advanceTimersByTimeAsync(time)
    return known.mock.calls.length > 0
  }
  // After 9 seconds the first request still waits. The second settles within its 10 seconds, and
  // the third needs only 1 ms, since the long wait isn't repeated.
  expect([await isKnownAfter(9_000), await isKnownAfter(10_000), await isKnownAfter(1)]).toEqual([false, true, true])
  // Once permission is granted an answer can be expected, so the next request waits again and is
  // still open after 9 seconds.
  Orvia.rootScope.locationPermission = 'granted'
  expect(await isKnownAfter(9_000)).toBe(false)
})

// A `url` parameter is decoded and wins over the address around it. If its percent encoding is
// broken, it comes back as it stands instead of throwing. An address without the parameter is
// kept, and a missing one gives an empty text.
test.each([
  ['https://links.example/?url=https%3A%2F%2Fspots.example%2F43', 'https://spots.example/43'],
  ['https://links.example/?url=%E0%A4%A', '%E0%A4%A'],
  ['tel:+12055550143', 'tel:+12055550143'],
  [undefined, ''],
])('%s really leads to %s', (address, real) => { expect(realAddress(address)).toBe(real) })
