/*
 * Checks how messages turn into banners, how a tapped message leads to a page, and how a phone is
 * reported to the server. Fake timers drive the banners, since their age comes from `Date.now()`,
 * and `location.hash` shows where a message has led. The account service is a plain object whose
 * answers a test swaps to play a helper who acts for a relative. The push plugin is a stub as
 * well, so a test decides when it answers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '../constants'
import { setOut } from '../guard/wantedPage'
import { Orvia } from '../orvia'
import { registerStates } from '../router'
import '../storage/appStorage'
import { forgetMember } from '../storage/forgetWithMember'
import { decodeParams } from '../wayBack'
import type { PushHandlers } from './bridge'
import { PushNotificationService } from './pushNotificationService'

const { NOTIFICATION_CLEAR_TIMEOUT } = OV_CONSTANTS
/**
 * Tests spy on this one object, and the service looks it up on each call, so a changed answer
 * takes effect at once. The cast lets a later test answer `undefined`.
 */
const kinfoldService = { isOriginalUser: () => true, findOriginalUserUsername: async () => 'alma' as string | undefined }
Orvia.service('kinfoldService', () => kinfoldService as never)

let service: PushNotificationService
/**
 * Titles in list order, so 'cba' means that c is the newest.
 */
const shown = () => service.activeNotifications.map(({ title }) => title).join('')
const receive = (...titles: string[]) => {
  for (const title of titles) service.newNotification({ title, text: '', redirectURL: '' })
}

beforeEach(() => {
  vi.useFakeTimers()
  service = new PushNotificationService(Orvia.services)
  // Sign-out reaches the service through `Orvia.services`, so the new instance has to be
  // registered there too. Otherwise `forgetMember` would clear another one.
  Orvia.service('pushNotificationService', () => service)
})
afterEach(() => { vi.useRealTimers() })

test('three banners show, the newest first; the others wait until one has had its time', async () => {
  receive('a')
  vi.advanceTimersByTime(1_000)
  // Only b and c still find room beside a. d and e wait with the later one in front, so e will be
  // shown before d.
  receive('b', 'c', 'd', 'e')
  expect(shown()).toBe('cba')

  // The clock now stands 1 ms before a's time is up: 1,000 + timeout - 1,001 = timeout - 1. The
  // next millisecond makes its age equal to the timeout, which is enough to remove it.
  vi.advanceTimersByTime(NOTIFICATION_CLEAR_TIMEOUT - 1_001)
  service.refreshBuffer()
  expect(shown()).toBe('cba')
  vi.advanceTimersByTime(1)
  service.refreshBuffer()
  expect(shown()).toBe('ecb')
})

test('they go with the last banner, and at sign-out', () => {
  const isOpen = () => Orvia.rootScope.hasPushBanners
  receive('a')
  expect(isOpen()).toBe(true)
  // Takes the banner out of the list directly. `refreshBuffer` then finds the list empty and hides
  // the space.
  service.activeNotifications.splice(0, 1)
  service.refreshBuffer()
  expect(isOpen()).toBe(false)

  receive('b', 'c', 'd', 'e')
  forgetMember('sign-out')
  expect(isOpen()).toBe(false)
  receive('f')
  // If sign-out had left d and e waiting, this call would move one of them up beside f.
  service.refreshBuffer()
  expect(shown()).toBe('f')
})

test('the app shows what arrives in front of members, and opens only what they tapped elsewhere', async () => {
  let phone!: PushHandlers
  const start = async (_: string, handlers: PushHandlers) => { phone = handlers }
  const push = { start, getIds: async () => ({ userId: 'u' }) }
  await service.initialize({ push } as never)
  const message = { title: 'a', body: 'text', additionalData: { redirect_url: '/labs/' } }

  // No one is signed in for the first message, and the second has no body. Both must be dropped,
  // so the list is still empty after them.
  phone.onReceived(message)
  Orvia.services.appStorage.set('auth_token', 't')
  phone.onReceived({ ...message, body: '' })
  expect(shown()).toBe('')
  phone.onReceived(message)
  expect(service.activeNotifications[0]).toMatchObject({ title: 'a', text: 'text', redirectURL: '/labs/' })

  phone.onOpened(message, true)
  expect(location.hash).toBe('')
  // The hash can be checked without waiting: for the original user `openMessage` sets it before
  // its first `await`.
  phone.onOpened(message, false)
  expect(location.hash).toBe('#/labs/')
})

test('messages are one\'s own, whoever is acted for; those for a relative lead to their account already', async () => {
  registerStates([
    { name: 'labs', url: '/health-id/labs/?type' }, { name: 'kinfold_switch', url: '/kinfold-switch/{username}/?redirectTo' },
  ])
  vi.spyOn(kinfoldService, 'isOriginalUser').mockReturnValue(false)
  // The address already names the account to switch to, so it is opened as it stands, without
  // asking for the member's own username.
  await service.openMessage('/kinfold-switch/ben/')
  expect(location.hash).toBe('#/kinfold-switch/ben/')

  // The page must be recognised with and without a slash before the query. The differing `type`
  // shows that each pass has set a hash of its own.
  for (const [at, type] of [['/health-id/labs/?type=3', '3'], ['/health-id/labs?type=4', '4']] as const) {
    await service.openMessage(at)
    const [address, redirectTo = ''] = location.hash.split('?redirectTo=')
    expect(address).toBe('#/kinfold-switch/alma/')
    // The page to return to is packed into `redirectTo`, so it is unpacked twice: first from the
    // address, then by `decodeParams`.
    expect(decodeParams(decodeURIComponent(redirectTo))).toMatchObject({ name: 'labs', params: { type } })
  }

  const openKfSwitcherModal = vi.fn()
  Orvia.service('kinfoldFactory', () => ({ openKfSwitcherModal }) as never)
  // Without a username there is no way through the member's own account, so the switcher has to
  // open instead.
  vi.spyOn(kinfoldService, 'findOriginalUserUsername').mockResolvedValue(undefined)
  await service.openMessage('/health-id/labs/')
  expect(openKfSwitcherModal).toHaveBeenCalledOnce()
})

test.each([
  ['takes nobody away from the page that they have opened meanwhile', () => setOut('add_allergy', {}), ''],
  ['is what sign-in leads on to, if the session has run out meanwhile', () => Orvia.services.appStorage.remove('auth_token'), '#/health-id/labs/'],
])('a message whose way is known late %s', async (_, meanwhile, page) => {
  Orvia.services.appStorage.set('auth_token', 't')
  location.hash = ''
  vi.spyOn(kinfoldService, 'isOriginalUser').mockReturnValue(false)
  vi.spyOn(kinfoldService, 'findOriginalUserUsername').mockImplementation(async () => {
    // Runs while `openMessage` waits for the username: after it has noted the page and the
    // session, and before it compares them.
    meanwhile()
    return 'alma'
  })
  await service.openMessage('/health-id/labs/')
  expect(location.hash).toBe(page)
})

test('whoever signs in before the push service has answered is reached on this phone all the same', async () => {
  let name!: (ids: { userId: string }) => void
  // Keeps `resolve`, so that the test can hold back the push service's answer until registration
  // is under way.
  const push = { start: async () => {}, getIds: () => new Promise((resolve) => { name = resolve }) }
  const registerUserDevice = vi.fn(async () => {})
  const services = { commonUtils: {}, deviceService: { ready: Promise.resolve({ device: { platform: 'iOS' } }) }, loginService: { registerUserDevice } }
  service = new PushNotificationService(services as never)
  void service.initialize({ push } as never)
  const registered = service.registerDevice(null)
  // Gives `initialize` time to reach `getIds`, which fills `name`, and `registerDevice` time to
  // reach its wait. A registration that didn't wait would already have been sent with a different
  // `udid`.
  await vi.advanceTimersByTimeAsync(10)
  name({ userId: 'u7' })
  await registered
  expect(registerUserDevice).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ udid: 'u7' }))
})
