import type { LatLngBounds, Map } from 'leaflet'
import { afterEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import './googleMapsService'
import { fit, zoomFor } from './ground'
import { staticMapAddress } from './staticMapAddress'

afterEach(() => vi.unstubAllGlobals())

test('places on a still map are lettered in order', () => {
  const places = [1, 2, 3].map((latitude) => ({ latitude, longitude: -latitude }))
  expect(staticMapAddress(places, 300, 200))
    .toContain('&markers=label:A|1,-1&markers=label:B|2,-2&markers=label:C|3,-3&key=')
})

test.each([[5, 12], [.1, 15], [0, 15], [30_000, 1.5]])('with the farthest place %d miles away the scale is %d', (miles, zoom) => {
  expect(zoomFor(miles)).toBe(zoom)
})

test('around where members are the map shows the farthest result, and not its other offices far away', async () => {
  const maps = await import('leaflet')
  const ground = { getBoundsZoom: vi.fn((_bounds: LatLngBounds) => 12), setView: vi.fn() }
  const [here, near, far] = [33.5, 33.45, 30].map((latitude) => ({ latitude, longitude: -86.8 }))
  fit(maps, ground as unknown as Map, [near!, far!], here, 4)
  const [bounds] = ground.getBoundsZoom.mock.calls[0]!
  expect([near!, far!].map(({ latitude, longitude }) => bounds.contains([latitude, longitude]))).toEqual([true, false])
  expect(bounds.getCenter().lat).toBeCloseTo(here!.latitude)
})

test.each([
  [[], undefined, 2],
  [[{ geometry: { location: { lat: 33.51234567, lng: -86.8 } } }, { geometry: { location: { lat: 1, lng: 2 } } }],
    { latitude: 33.512346, longitude: -86.8 }, 1],
])('an address lies where the first answer says, and is asked for until it is found', async (results, position, times) => {
  const fetch = vi.fn(async (_url: string) => new Response(JSON.stringify({ results })))
  vi.stubGlobal('fetch', fetch)
  for (let at = 0; at < 2; at++) expect(await Orvia.services.googleMapsService.geocode('Cañon City, CO')).toEqual(position)
  expect(new URL(fetch.mock.calls[0]![0]).searchParams.get('address')).toBe('Cañon City, CO')
  expect(fetch).toHaveBeenCalledTimes(times)
})

const part = (long_name: string, ...types: string[]) => ({ long_name, short_name: long_name, types })
test.each([
  [[{ address_components: [part('Old', 'political', 'postal_code'), part('21201', 'postal_code')] }], '21201'],
  [[], undefined],
])('a position has the first postal code that is nothing else', async (results, zipcode) => {
  const fetch = vi.fn(async (_url: string, _options: RequestInit) => new Response(JSON.stringify({ results })))
  vi.stubGlobal('fetch', fetch)
  expect(await Orvia.services.googleMapsService.getZipCodeFromLatLong(39.2, -76.6)).toEqual({ zipcode })
  expect(fetch.mock.calls[0]![0]).toContain('latlng=39.2%2C-76.6')
  expect(fetch.mock.calls[0]![1].headers).toEqual({})
})
