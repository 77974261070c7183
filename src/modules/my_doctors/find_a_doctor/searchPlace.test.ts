/*
 * Checks which place a search falls back to when the member's address, a typed city or the
 * client's default place is unknown. The services are small stubs, and the form is inspected
 * afterwards because locating writes into it.
 */
import { expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { isUnknownCity } from '@/shared/filters/location/searchPosition'
import type { SearchForm } from './searchForm'
import { searchPlace } from './searchPlace'

const { CITY_STATE_ID } = OV_CONSTANTS.LOCATION_CONSTANTS
const default_search_location = { enable_zipcode: true, distance: 30, arguments: { zipcode: '35203' } }
/**
 * The empty profile has no address, which sends a search from home on to the client's default
 * place.
 */
const services = {
  commonUtils: { getCurrentLanguageCode: () => 'en' }, locationFactory: { whenAllowed() {} }, profileService: { getProfile: async () => ({}) },
  dynamicSettingsService: { clientFeatures: async () => ({ provider_search: { default_search_location } }) },
} as unknown as Services

// The client's 30 miles replace a distance of 25 that is already set. A form without a distance
// stays without one, so the search isn't narrowed.
test.each<[string, SearchForm['distance'], number | undefined]>([
  ['as far as the client says', { id: 25, display_text: '25 miles' }, 30],
  ['however far away, where members look for their own providers', undefined, undefined],
])('who has no address finds providers around the client\'s place, %s', async (_, distance, miles) => {
  const form: SearchForm = { locationSelect: { id: 3 }, distance }
  expect(await searchPlace(services, { isGuest: false }).locate(form)).toBe(true)
  expect([form.zipcode, form.distance?.id]).toEqual(['35203', miles])
})

test('a city that can\'t be found is searched for neither at home nor around the last place', async () => {
  // The old coordinates must be cleared, or the search would run around them. The city stays
  // selected, and locating still gives true because a place was chosen.
  const form: SearchForm = { locationSelect: { id: CITY_STATE_ID }, city: 'Chicago', latitude: 33.5, longitude: -86.8 }
  const googleMapsService = { geocode: async () => undefined }
  expect(await searchPlace({ ...services, googleMapsService } as unknown as Services, { isGuest: false }).locate(form)).toBe(true)
  expect([form.locationSelect?.id, isUnknownCity(form)]).toEqual([CITY_STATE_ID, true])
})

test('a client without a place of its own leaves it open from where to search', async () => {
  // Neither zip code nor city is enabled, so there is no default place to use, and locating gives
  // false.
  const clientFeatures = async () => ({ provider_search: { default_search_location: { enable_zipcode: false, arguments: null } } })
  const place = searchPlace({ ...services, dynamicSettingsService: { clientFeatures } } as unknown as Services, { isGuest: false })
  expect(await place.locate({ locationSelect: { id: 3 } })).toBe(false)
})
