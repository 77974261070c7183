/*
 * Plays a device whose location services are off at first, and checks that `devicePosition` asks
 * again once the notice is closed and settles by the second answer.
 */
import { expect, test } from 'vitest'
import type { Services } from '@/core/orvia'
import { devicePosition } from './searchPosition'

test.each([
  ['is found', true, { latitude: 33.5, longitude: -86.8 }], ['has no position', false, { code: 2 }],
])('who closes the notice with location services on: %s (%s)', async (_, turnsOn, expected) => {
  let isOn = false
  const locationFactory = {
    getLocation: (found: (position: object) => void, failed: (error: object) => void) =>
      isOn ? found({ coords: { latitude: 33.5, longitude: -86.8 } }) : failed({ code: 2 }),
    openLocationServicesTurnedOffModal(close: () => void) {
      isOn = turnsOn
      close()
    },
  }
  const position = devicePosition({ locationFactory } as unknown as Services, true)
  // The `catch` turns a rejection into a value, so one expectation serves both rows.
  await expect(position.catch((error: unknown) => error)).resolves.toEqual(expected)
})
