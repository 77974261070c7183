/*
 * Checks how a remembered permission, the time limit and the waiting screens of LocationFactory
 * affect each other. The faked `getCurrentPosition` answers nothing itself: it keeps its latest
 * arguments in `ask`, and a test calls them when the member is meant to reply. `change` plays the
 * browser's permission event, and `heard` collects the outcomes in order.
 */
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import { LocationFactory } from './locationFactory'

const HERE = { coords: { latitude: 33.5, longitude: -86.8 } } as GeolocationPosition
const { GEOLOCATION_TIMEOUT } = OV_CONSTANTS
let heard: string[]
let ask: Parameters<Geolocation['getCurrentPosition']>
let permission: EventTarget & { state: string }
let factory: LocationFactory

function change(state: string) {
  permission.state = state
  permission.dispatchEvent(new Event('change'))
}
const locate = () => factory.getLocation(
  () => heard.push('here'), ({ code }) => heard.push(`error ${code}`), () => heard.push('unsupported'))
const refuse = (code: number) => ask[1]!({ code } as GeolocationPositionError)

beforeEach(async () => {
  vi.useFakeTimers()
  heard = []
  permission = Object.assign(new EventTarget(), { state: 'prompt' })
  vi.stubGlobal('navigator', {
    permissions: { query: async () => permission },
    geolocation: { getCurrentPosition: vi.fn((...args: typeof ask) => { ask = args }) },
  })
  factory = new LocationFactory(Orvia.services)
  // Waits until the factory listens for permission changes. This also sets the shared
  // `rootScope.locationPermission` back to null, as the state is "prompt".
  await factory.checkForLocationPermission()
})

test('only a refusal of the member’s own is remembered, until they allow it', () => {
  locate()
  refuse(2)
  locate()
  refuse(1)
  locate()
  // Two, not three: after code 1 the third request failed without asking the browser.
  expect(navigator.geolocation.getCurrentPosition).toHaveBeenCalledTimes(2)
  change('granted')
  locate()
  ask[0](HERE)
  expect(heard).toEqual(['error 2', 'error 1', 'error 1', 'here'])
})

test('a question that nobody answers ends; when the member allows it later, the screen asks again', () => {
  const screen = effectScope()
  screen.run(() => factory.whenAllowed(() => heard.push('asks again')))
  locate()
  vi.advanceTimersByTime(GEOLOCATION_TIMEOUT)
  change('granted')
  // The time limit has closed this question, so its late answer is dropped.
  ask[0](HERE)
  expect(heard).toEqual(['error 3', 'asks again'])

  change('prompt')
  locate()
  // A request is open this time, so the screen gets its location from that and isn't told to ask
  // again.
  change('granted')
  ask[0](HERE)
  expect(heard.slice(2)).toEqual(['here'])
})

test('who holds nothing up hears of a late answer, and keeps no screen from asking again', () => {
  const screen = effectScope()
  screen.run(() => factory.whenAllowed(() => heard.push('asks again')))
  factory.getLocation(() => heard.push('here'), () => heard.push('error'), undefined, { isPatient: true })
  vi.advanceTimersByTime(6 * GEOLOCATION_TIMEOUT)
  expect(heard).toEqual([])
  // A patient request isn't counted among the open questions, so the waiting screen is called even
  // though no answer has come.
  change('granted')
  ask[0](HERE)
  expect(heard).toEqual(['asks again', 'here'])
})

test('a screen that is gone hears nothing more', () => {
  const screen = effectScope()
  screen.run(() => {
    factory.whenAllowed(() => heard.push('asks again'))
    locate()
  })
  screen.stop()
  ask[0](HERE)
  // The answer above has already noted "granted". Without a change in between, the next line would
  // be no news and prove nothing.
  change('denied')
  change('granted')
  vi.advanceTimersByTime(GEOLOCATION_TIMEOUT)
  expect(heard).toEqual([])
})
