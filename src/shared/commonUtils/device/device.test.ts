/*
 * Runs the device helpers against the shared root scope and services, with the account data and
 * the network replaced. The imports without names are there for their side effects, which the
 * tests rely on. State outlives a single test, so each one sets the flags it depends on, and each
 * zip code lookup uses a code of its own because answers are kept for the life of the module.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import '@/core/constants/orvia_values'
import '@/core/native/statusBarService'
import { setStartValues } from '@/core/start/rootValues'
import '@/core/storage/appStorage'
import * as device from '.'

const { rootScope, services } = Orvia

beforeEach(() => {
  // The lookup matches the geocoder's short state name against these options. Only NY is known
  // here, so BC yields an empty state next to its city.
  Orvia.service('accountsService', () => ({
    getStateOptions: async () => [{ value: 'NY', displayText: 'New York' }],
  }) as unknown as Services['accountsService'])
})
afterEach(() => vi.unstubAllGlobals())

/**
 * Builds a geocoder answer; without a city the locality part is left out altogether.
 */
const place = (state: string, city?: string) => ({
  results: [{
    address_components: [
      { types: ['administrative_area_level_1', 'political'], short_name: state, long_name: state },
      ...city ? [{ types: ['locality'], short_name: city, long_name: city }] : [],
    ],
  }],
})

test.each([
  ['10001', place('NY', 'New York'), { state: { value: 'NY', displayText: 'New York' }, city: 'New York' }],
  ['V6B 1A1', place('BC', 'Vancouver'), { state: '', city: 'Vancouver' }],
  ['99999', { results: [] }, undefined],
])('the place of %s is asked for once, without the session', async (zipCode, answer, expected) => {
  const fetch = vi.fn(async (_url: string, _options: RequestInit) => new Response(JSON.stringify(answer)))
  vi.stubGlobal('fetch', fetch)
  expect(await device.getCityStateFromZipcode(zipCode)).toEqual(expected)
  // The second lookup gets the kept promise, hence one fetch for two calls. This holds for an
  // answer without results, too.
  expect(await device.getCityStateFromZipcode(zipCode)).toEqual(expected)
  expect(fetch).toHaveBeenCalledOnce()
  const [url, options] = fetch.mock.calls[0]!
  expect(new URL(url).searchParams.get('address')).toBe(zipCode)
  expect(options.headers).toEqual({})
})

test('a lookup that failed can be tried again', async () => {
  // The first fetch rejects, which drops the kept answer, so the second call fetches again. Its
  // empty object names no place and resolves to undefined.
  vi.stubGlobal('fetch', vi.fn().mockRejectedValueOnce(new TypeError()).mockResolvedValue(new Response('{}')))
  await expect(device.getCityStateFromZipcode('20001')).rejects.toMatchObject({ status: -1 })
  await expect(device.getCityStateFromZipcode('20001')).resolves.toBeUndefined()
})

test('the emergency banner stays on the first page after sign-in alone', () => {
  rootScope.showEmergencyBanner = true
  // The first check finds true in the store, turns it to false and leaves the banner; the second
  // finds false and hides it.
  services.appStorage.set('showEmergencyBanner', true)
  device.checkShowEmergencyBanner()
  expect(rootScope.showEmergencyBanner).toBe(true)
  device.checkShowEmergencyBanner()
  expect(rootScope.showEmergencyBanner).toBe(false)
})

test('a framed page hides the offer of the app until it is left, even when the offer comes late', () => {
  setStartValues()
  device.toggleSmartBanner('messages')
  services.statusBarService.showSmartBanner()
  expect(rootScope.isSmartBannerPublished).toBe(false)
  // With the flag already false, this call sets it to true whatever the state's name is.
  device.toggleSmartBanner('messages')
  expect(rootScope.isSmartBannerPublished).toBe(true)
})

test('the menu opens on narrow screens of signed-in members alone', () => {
  services.orviaValues.isMobileView = true
  services.appStorage.set('auth_token', 'x')
  // The argument skips the modal that would otherwise go through onboardingService.
  device.toggleMenu(true)
  expect(rootScope.toggle).toBe(true)
  services.orviaValues.isMobileView = false
  device.toggleMenu(true)
  expect(rootScope.toggle).toBe(false)
})

test('the version of iOS', () => {
  // The third number is absent from 15_4 and is filled with 0.
  vi.stubGlobal('navigator', { appVersion: '5.0 (iPhone; CPU iPhone OS 15_4 like Mac OS X)' })
  expect(device.iOSVersion()).toBe('15.4.0')
})

test('a picture that its view hides until it has loaded takes the place of its placeholder', async () => {
  document.body.innerHTML = '<img id="picture" class="d-none"><p id="shimmer"></p>'
  device.addShimmer(undefined, 'picture', 'shimmer')
  // Lets the work that addShimmer defers run before the check.
  await new Promise((done) => { setTimeout(done) })
  // The picture comes first, then the placeholder. Either the hidden property or the class counts
  // as hidden.
  const isHidden = () => [...document.body.children].map((one) => (one as HTMLElement).hidden || one.matches('.d-none'))
  expect(isHidden()).toEqual([true, false])
  document.querySelector('img')!.dispatchEvent(new Event('load'))
  expect(isHidden()).toEqual([false, true])
})
