/*
 * Tests when an event leaves and what it carries, with a fake clock and a `fetch` that records
 * tracked events and passes other requests to `addressEcho`. Each test sets its own `addressEcho`
 * before it tracks anything, then moves the clock by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '../orvia'
import { AnalyticsService } from './analyticsService'

let addressEcho: () => Promise<Response>
const posted: Record<string, unknown>[] = []

beforeEach(() => {
  vi.useFakeTimers()
  posted.length = 0
  localStorage.setItem('analyticsSuperProps', '{"client":"Velmont"}')
  Object.assign(Orvia.rootScope, { analytics_service_base_url: 'https://events.test/', appName: 'Orvia' })
  vi.stubGlobal('fetch', vi.fn((url: string, { body }: RequestInit) => {
    if (url !== 'https://events.test/analytics/track/') return addressEcho()
    posted.push(JSON.parse(body as string))
    return Promise.resolve(new Response(''))
  }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('events wait for the one answer that tells the device\'s address', async () => {
  let answer!: (response: Response) => void
  addressEcho = vi.fn(() => new Promise<Response>((resolve) => { answer = resolve }))
  const service = new AnalyticsService()
  service.trackEvent('first', { app: 'own', client: 'own', step: 1 })
  service.trackEvent('second')
  // The browser detection loads on demand before the address is asked for. Until that has
  // happened, `answer` isn't set.
  await vi.dynamicImportSettled()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(posted).toEqual([])

  // Meanwhile the member has signed out.
  localStorage.setItem('analyticsSuperProps', '{}')
  answer(new Response('{"ip":"192.0.2.7"}'))
  await vi.advanceTimersByTimeAsync(10)
  // The app's name and the stored client replace the event's own values, while `step` stays.
  // "Velmont" survives the sign-out because the stored properties are read at the time of the
  // event.
  expect(posted).toEqual([
    expect.objectContaining({ name: 'first', ip: '192.0.2.7', app: 'Orvia', client: 'Velmont', step: 1 }),
    expect.objectContaining({ name: 'second', ip: '192.0.2.7' }),
  ])
  expect(addressEcho).toHaveBeenCalledOnce()
})

test('they go without it when it fails or takes too long', async () => {
  const echoes = [
    () => Promise.reject(new TypeError('offline')), () => Promise.resolve(new Response('null')), () => new Promise<Response>(() => {}),
  ]
  for (const answer of echoes) {
    addressEcho = answer
    // A service keeps its address request, so each case needs a new one.
    new AnalyticsService().trackEvent('Opened')
    await vi.dynamicImportSettled()
    await vi.advanceTimersByTimeAsync(5_010)
  }
  expect(posted.map(({ name, ip }) => [name, ip])).toEqual(echoes.map(() => ['Opened', undefined]))
})
