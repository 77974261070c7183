/*
 * Gives the map dialog's controller three locations, two of which share a street address, and
 * checks the resulting places and the map address.
 */
import { expect, test, vi } from 'vitest'
import type { Services } from '@/core/orvia'
import { OpenMapLocationCtrl } from './OpenMapLocationCtrl'

test('one address that is written with two cities is one place, and all others keep their order', () => {
  const at = (address_line_1: string, city: string, latitude: number) => ({
    practice_location_id: latitude, address: { address_line_1, city, state: 'AL', zipcode: '35203', latitude, longitude: -86.8 },
  })
  const locations = [at('1 Elm Street', 'Birmingham', 1), at('2 Oak Street', 'Birmingham', 2), at('1 ELM STREET', 'Homewood', 3)]
  const { open, places } = OpenMapLocationCtrl({} as Services, { locations, modalInstance: { close() {} } as never })
  // The third location differs from the first in capitals and city. It takes over the first one's
  // position with its own data, so Homewood comes before Birmingham.
  expect(places.map(({ city, latitude }) => [city, latitude])).toEqual([['Homewood', 3], ['Birmingham', 2]])

  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  open(places[0]!)
  expect(String(opened.mock.lastCall![0])).toBe('https://www.google.com/maps?q=3%2C-86.8&z=15')
})
