/*
 * Tests the pharmacies service and the controllers for adding, filtering and searching pharmacies
 * together, with real controllers over mocked requests, dialogs and positions. Spies are undone
 * before each test, but services registered through `Orvia.service` stay until another test
 * replaces them. Tests that depend on the device's position therefore register their own
 * `locationFactory` before they create a controller. Many steps only start work that goes on in
 * promises, so `flushPromises` has to come before the expectations.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { registerStates, router } from '@/core/router'
import { provideFiles } from '@/core/screens'
import '@/shared/commonUtils/later'
import { PharmaciesSearchCtrl } from '@/views/my_health/PharmaciesSearchCtrl'
import { FilterPharmaciesModalCtrl } from './modals/FilterPharmaciesModalCtrl'
import { PharmacyAddCtrl } from './modals/PharmacyAddCtrl'
import { PharmaciesCtrl } from './pharmacies/PharmaciesCtrl'
import { located } from './pharmacies/searchPlace'
import type { Pharmacy } from './pharmaciesService'
import './pharmaciesService'

const { services } = Orvia
const elm = { id: 51, name: 'Elm Street Pharmacy' } as Pharmacy
/**
 * A refusal as the platform sends it: status 400, with the reasons listed by field in an inner
 * `data`.
 */
const refusal = (data: unknown) =>
  new ApiError(400, { status: 400, data: { data }, config: { url: '', method: 'POST', params: {} } })
/**
 * The result never settles, so whatever waits for the dialog to end doesn't run during a test.
 */
const dialog = () => ({ close: vi.fn(), dismiss: vi.fn(), result: new Promise<never>(() => {}) })
const states = [{ value: 'AL', displayText: 'Alabama' }]
Orvia.service('accountsService', () => ({ getStateOptions: async () => states }) as never)
Orvia.service('mixPanelService', () => ({ trackEvent: () => {} }) as never)
Orvia.rootScope.notification = { next: () => {} }

beforeEach(() => { vi.restoreAllMocks() })

test('the member\'s own pharmacies are asked for once, and again after a change, even one that failed', async () => {
  // Makes a new response for each call, as the body of a response can be read only once.
  const send = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('[]'))
  const { pharmaciesService } = services
  // Counts requests for the list alone. The address of a change ends differently, so the change
  // itself doesn't raise the number.
  const asked = () => send.mock.calls.filter(([url]) => String(url).endsWith('pharmacies')).length
  await pharmaciesService.getPharmacies()
  await pharmaciesService.getPharmacies()
  expect(asked()).toBe(1)

  await pharmaciesService.currentToggle(51)
  expect(send.mock.lastCall![1]!.body).toBe('{}')
  await pharmaciesService.getPharmacies()
  expect(asked()).toBe(2)

  // Only the next request fails. The refused change still makes the kept list outdated, so the
  // count goes from 2 to 3.
  send.mockImplementationOnce(async () => new Response('{}', { status: 400 }))
  await pharmaciesService.addPharmacy({ pharmacy_id: 51 }).catch(() => {})
  await pharmaciesService.getPharmacies()
  expect(asked()).toBe(3)
})

test('lists of pharmacies may come as null, or hold it', async () => {
  const { pharmaciesService } = services
  const answer = (body: unknown) => vi.spyOn(window, 'fetch').mockImplementation(async () => new Response(JSON.stringify(body)))
  answer(null)
  expect([await pharmaciesService.getPharmacies({}, false), await pharmaciesService.pharmacyTypeAheadSearch({ search: 'elm' })]).toEqual([[], []])
  // The null among the results is dropped, so callers can read each pharmacy's fields without a
  // check.
  answer({ results: [null, elm], count: 1 })
  expect((await pharmaciesService.getPharmacySearchResult({ search: 'elm' })).results).toEqual([elm])
})

test('a phone number that was refused is asked for again; a match is added by its id, once', async () => {
  // Holds back the two seconds for which the dialog stays open after adding. Without this, the
  // test couldn't tell whether `leave` or the timer had closed it.
  vi.useFakeTimers()
  const { pharmaciesService } = services
  const validate = vi.spyOn(pharmaciesService, 'validatePhoneNumber').mockRejectedValueOnce(refusal({ phone: ['Not in use.'] }))
    .mockResolvedValue({})
  vi.spyOn(pharmaciesService, 'matchPharmacy').mockResolvedValue([elm])
  const add = vi.spyOn(pharmaciesService, 'addPharmacy').mockRejectedValueOnce(refusal({ non_field_errors: ['Closed for good.'] }))
    .mockResolvedValue(elm)
  const modalInstance = dialog()
  const vm = PharmacyAddCtrl(services, { modalInstance })
  const setError = vi.spyOn(vm.form, 'setError')

  await vm.findMatches()
  // The reason shows at the phone field, and `matches` stays undefined, so the form is still there
  // to correct the number.
  expect([setError.mock.lastCall, vm.matches]).toEqual([['phone', 'Not in use.'], undefined])
  await vm.findMatches()
  vm.edit()
  await vm.findMatches()
  // `findMatches` is done once the number is accepted. The matches load after that and need their
  // own wait.
  await flushPromises()
  // Three searches but two checks: the first was refused, the second accepted, and the third skips
  // the check because the number is unchanged.
  expect([validate.mock.calls.length, vm.matches?.data]).toEqual([2, [elm]])

  await vm.submitPharmacy(51)
  // This refusal names no field of the form, so it becomes the failure text and the list of
  // matches stays.
  expect(vm.adding.failure).toBe('Closed for good.')
  // The second of these calls finds the first still sending and returns. The call after them finds
  // the pharmacy already added. That leaves two requests in all: the refused one and the one that
  // worked.
  await Promise.all([vm.submitPharmacy(51), vm.submitPharmacy(51)])
  await vm.submitPharmacy()
  expect(add.mock.calls).toEqual([[{ pharmacy_id: 51 }], [{ pharmacy_id: 51 }]])

  // The dialog stays open while the toast is read.
  expect([modalInstance.close.mock.calls, vm.adding.isSending]).toEqual([[], true])
  // After adding, `leave` ends the wait early instead of dismissing, so the opener still gets the
  // pharmacy.
  vm.leave()
  await flushPromises()
  expect(modalInstance.close.mock.calls).toEqual([[elm]])
  // Restoring mocks doesn't bring back the real clock, so later tests would be left with the fake
  // one.
  vi.useRealTimers()
})

test('a new pharmacy that is refused leads back to the form, with all that was typed and the reason', async () => {
  const { pharmaciesService } = services
  vi.spyOn(pharmaciesService, 'validatePhoneNumber').mockResolvedValue({})
  vi.spyOn(pharmaciesService, 'matchPharmacy').mockResolvedValue([])
  // Refuses one field and the entry as a whole at once, so both ways of showing a reason are
  // covered.
  vi.spyOn(pharmaciesService, 'addPharmacy').mockRejectedValue(refusal({ zipcode: ['No such place.'], non_field_errors: ['Closed.'] }))
  const vm = PharmacyAddCtrl(services, { modalInstance: dialog() })
  const setError = vi.spyOn(vm.form, 'setError')
  vm.pharmacy.name = 'Elm'
  await vm.findMatches()
  await vm.submitPharmacy()
  // The field's error is set only on the next tick, when the form is back in place of the matches.
  // Setting it sooner would miss the fields drawn anew.
  await flushPromises()
  expect([vm.matches, vm.pharmacy.name, setError.mock.lastCall]).toEqual([undefined, 'Elm', ['zipcode', 'No such place.']])
  expect(vm.adding.failure).toBe('Closed.')
  // A new search for matches clears the failure of the last try to add.
  await vm.findMatches()
  expect(vm.adding.failure).toBeUndefined()
})

test('a filter holds for all pages, and ends with the next search by name', async () => {
  // Finding the position fails at once, so these searches rest on the filter or the text alone.
  Orvia.service('locationFactory', () => ({ getLocation: (_: unknown, onError: () => void) => onError(), whenAllowed() {} }) as never)
  const { zip_code } = OV_CONSTANTS.en.LOCATION_CHOICES
  const chosen = { distance: { id: 10, display_text: '10 miles' }, zipcode: '10001', locationSelect: zip_code }
  // The opened dialog already has its result, so `toggleFilters` acts as if the member had
  // confirmed this filter at once.
  vi.spyOn(services.modalService, 'open').mockReturnValue({ ...dialog(), result: Promise.resolve(chosen) as never })
  const search = vi.spyOn(services.pharmaciesService, 'getPharmacySearchResult').mockResolvedValue({ results: [], count: 0 })
  const vm = PharmaciesSearchCtrl(services, { modalInstance: dialog() })
  const asked = async () => {
    await flushPromises()
    const { distance, page, search: text, zipcode } = search.mock.lastCall![0]
    return [page, text, distance, zipcode]
  }
  vm.search = 'elm'
  vm.toggleFilters()
  // The filter replaces the search by name: 'elm' isn't sent, and the distance goes out as the id
  // 10 of the choice.
  expect(await asked()).toEqual([1, undefined, 10, '10001'])
  // Typing alone starts nothing. The next page still belongs to the filter, so 'oak' must not be
  // sent with it.
  vm.search = 'oak'
  vm.changePage(1)
  expect(await asked()).toEqual([2, undefined, 10, '10001'])
  // Only this call takes up the typed text. It starts again at page 1 and drops distance and ZIP
  // code.
  vm.pharmacySearch()
  expect(await asked()).toEqual([1, 'oak', undefined, undefined])
})

test.each([
  ['nobody knows', async () => undefined], ['can\'t be looked up', () => Promise.reject(new Error())],
])('a city that %s isn\'t searched around the place before it', async (_, geocode) => {
  Orvia.service('googleMapsService', () => ({ geocode }) as never)
  const { city_state } = OV_CONSTANTS.en.LOCATION_CHOICES
  // The coordinates belong to an earlier place. If they stayed, the search would show pharmacies
  // around there under the name of the new city. `located` must resolve in both cases, even when
  // the lookup rejects.
  const filter = await located(services, { locationSelect: city_state, city: 'Nowhere', latitude: 33.5, longitude: -86.8 })
  expect([filter.latitude, filter.longitude]).toEqual([undefined, undefined])
})

test('a filter from an address shows what is still offered, and changes the record that it was opened with', async () => {
  const { city_state, zip_code } = OV_CONSTANTS.en.LOCATION_CHOICES
  // The distance with id 3 isn't among the offered ones, and `locationSelect` is a copy, as in a
  // filter read from an address.
  const formData = {
    distance: { id: 3, display_text: '3 miles' }, locationSelect: { ...city_state }, city: 'Birmingham',
    state: { value: 'AL', displayText: 'Alabama' }, latitude: 33.5, longitude: -86.8,
  }
  const modalInstance = dialog()
  const radiusChoices = OV_CONSTANTS.en.RADIUS_CHOICES
  const vm = FilterPharmaciesModalCtrl(services, { formData, radiusChoices, locationChoices: [city_state, zip_code], modalInstance })
  // The selection is filled only when the list of states has finished loading.
  await flushPromises()
  expect(vm.currentLocationSelection).toEqual({ distance: undefined, locationSelect: city_state, city: 'Birmingham', state: states[0] })

  // City and state are left out, so `setValues` overwrites them with undefined, which `toEqual`
  // treats like a missing field. The coordinates stay because `setValues` doesn't touch them.
  vm.setValues({ distance: radiusChoices[0], locationSelect: zip_code, zipcode: '10001' })
  expect(modalInstance.close.mock.calls).toEqual([[formData]])
  expect(formData).toEqual({
    distance: radiusChoices[0], locationSelect: zip_code, zipcode: '10001', latitude: 33.5, longitude: -86.8,
  })
})

/**
 * Makes the list the router's current state before a controller is created. The router is shared
 * by the tests here, so the state is registered only if an earlier test hasn't done it.
 */
async function openList() {
  provideFiles({ template: () => async () => ({ default: {} }), controller: () => undefined })
  if (!router.stateRegistry.get('pharmacies_list')) {
    registerStates([{ name: 'pharmacies_list', url: '/pharmacies/?search&pharmacyData&isSearch' }])
  }
  await router.stateService.go('pharmacies_list')
}

// Each row gives the sizes of the pages, the total, the pages that should be asked for and the
// page in the address. In the first, 20 + 19 + 20 makes the total of 59, so the short second page
// isn't the end. In the second, a first page of 19 ends the search although the total says 60. In
// the third, the search starts at page 2 and page 3 is the last, as 60 results fill three pages of
// 20.
test.each([
  ['goes on after a short page', [20, 19, 20], 59, [1, 2, 3], undefined],
  ['ends with what fits on one', [19], 60, [1], undefined],
  ['begins with the page of its address', [20, 20, 20], 60, [2, 3], '2'],
])('a search %s', async (_, sizes, count, pages, page) => {
  await openList()
  Orvia.service('locationFactory', () => ({
    checkForLocationPermission: async () => {}, whenAllowed() {},
    getLocation: (found: PositionCallback) => found({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition),
  }) as never)
  // Ids are built from the page, as 200 to 219 for page 2, so no pharmacy appears on two pages and
  // none can be taken for a duplicate.
  const search = vi.spyOn(services.pharmaciesService, 'getPharmacySearchResult')
    .mockImplementation(async ({ page }) => ({ results: Array.from({ length: sizes[page! - 1] ?? 0 }, (_, at) => ({ ...elm, id: page! * 100 + at })), count }))
  const vm = PharmaciesCtrl(services, { params: { isSearch: 'true', page } } as never)
  await flushPromises()
  while (!vm.found!.isComplete) await vm.found!.more()
  expect(search.mock.calls.map(([{ page }]) => page)).toEqual(pages)
})

test('a position that is found late is no part of the search that came after it', async () => {
  await openList()
  // Keeps the callback, so the test decides when the position arrives: here, after the search for
  // a ZIP code.
  let find: PositionCallback
  Orvia.service('locationFactory', () => ({
    checkForLocationPermission: async () => {}, whenAllowed() {}, getLocation: (found: PositionCallback) => { find = found },
  }) as never)
  const search = vi.spyOn(services.pharmaciesService, 'getPharmacySearchResult').mockResolvedValue({ results: [elm], count: 1 })
  const vm = PharmaciesCtrl(services, { params: { isSearch: 'true' } } as never)
  await flushPromises()
  vm.searchFor('35205')
  await flushPromises()
  find!({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition)
  await flushPromises()
  // One request in all: nothing was sent while the position was awaited, and its late arrival
  // neither changes the filter nor starts another search.
  expect([vm.filter.zipcode, vm.locationText, search.mock.calls.length]).toEqual(['35205', 'your ZIP code', 1])
})

test('whoever allows their position while they see their own pharmacies is searched around there next', async () => {
  await openList()
  // Keeps the function that the controller wants called once the position is allowed, to call it
  // later as the browser's permission would.
  let allow = () => {}
  Orvia.service('locationFactory', () => ({
    checkForLocationPermission: async () => {}, whenAllowed: (ask: () => void) => { allow = ask },
    getLocation: (found: PositionCallback) => found({ coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition),
  }) as never)
  vi.spyOn(services.pharmaciesService, 'getPharmacies').mockResolvedValue([elm])
  const search = vi.spyOn(services.pharmaciesService, 'getPharmacySearchResult').mockResolvedValue({ results: [elm], count: 1 })
  const vm = PharmaciesCtrl(services, { params: {} } as never)
  await flushPromises()
  // The permission has to be set before the callback runs, as it would be when the member really
  // allows it.
  Orvia.rootScope.locationPermission = OV_CONSTANTS.NAVIGATION_PERMISSION_GRANTED
  allow()
  // Allowing the position doesn't take the member away from their own pharmacies. It only counts
  // from the next search on.
  expect(vm.isSearch).toBe(false)
  vm.searchFor('elm')
  await flushPromises()
  // Nobody chose a distance here, so the 50 comes from the controller along with the found
  // position.
  expect(search.mock.lastCall![0]).toMatchObject({ search: 'elm', distance: 50, latitude: 33.5, longitude: -86.8 })
  // The root scope is shared and isn't reset with the mocks, so the permission is taken back by
  // hand.
  Orvia.rootScope.locationPermission = null
})
