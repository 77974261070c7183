/*
 * Fires the browser's offline and online events at the real connection handlers, with stubs for
 * the throttle, network and device services. The stubs must be registered before
 * `watchPhoneConnection()` runs, as it reads them at once; its listeners are added only after
 * `ready` resolves. Both tests share those listeners.
 */
import { expect, test, vi } from 'vitest'
import { askToLeave } from '../askToLeave'
import { Orvia } from '../orvia'
import { registerStates, router } from '../router'
import { watchPhoneConnection } from './connection'

/**
 * Essential calls count as failing throughout, so `mayMove()` alone decides between the page and
 * the dialog.
 */
const throttle = { isEssentialApiFailing: () => true, goToNoConnection: vi.fn(), openNoConnectionModalOnce: vi.fn() }
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('throttle', throttle)
stand('networkService', { online: true })
stand('deviceService', { isMobileApp: true, ready: Promise.resolve() })
watchPhoneConnection()

test('a lost connection leaves a page alone while something is typed there', () => {
  let isTyped = true
  askToLeave(() => isTyped)

  window.dispatchEvent(new Event('offline'))
  expect([throttle.goToNoConnection, throttle.openNoConnectionModalOnce].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  isTyped = false
  window.dispatchEvent(new Event('offline'))
  // The mocks aren't cleared in between, so the counts add up: the second event opened the page,
  // not another dialog.
  expect([throttle.goToNoConnection, throttle.openNoConnectionModalOnce].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})

test('back online, the page that the member was on is loaded anew', async () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  const back = (page: string) => encodeURIComponent(JSON.stringify({ back: page }))
  registerStates([
    { name: 'dashboard', url: '/dashboard/' }, { name: 'labs', url: '/labs/?params' }, { name: 'no_connection', url: '/offline/?params' },
  ])
  for (const [page, cameFrom] of [['labs', 'dashboard'], ['no_connection', 'labs']]) {
    reload.mockClear()
    await router.stateService.go(page!, { params: back(cameFrom!) }, { inherit: false })
    // Without this event `isOnline` would still be true, and `cameOnline` would return without
    // reloading.
    window.dispatchEvent(new Event('offline'))
    window.dispatchEvent(new Event('online'))
    await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
    expect(router.globals.current.name).toBe('labs')
  }
})
