/*
 * Runs the idle sign-out against mocked services and a fake clock, with a new session before each
 * test. Time moves in two ways: advancing the timers is an app that stays awake, so its checks
 * run, while setSystemTime moves the clock alone, like a phone that sleeps. The tests then look at
 * which of dialog, logout and makeWay was called.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { setOut } from '@/core/guard/wantedPage'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import { provideFiles } from '@/core/screens'
import '@/core/storage/appStorage'
import { installIdleSignOut } from './installIdleSignOut'

const { IDLE_TIMEOUT, SESSION_COOKIE_AGE } = OV_CONSTANTS.numericConstants
const MINUTE = 60_000

provideFiles({ template: () => async () => ({ default: {} }), controller: () => undefined }, () => Promise.reject(new Error()))
const dismiss = vi.fn()
/**
 * The result never settles, so a countdown stays open. Tests that need an outcome replace it for
 * one call.
 */
const dialog = vi.fn(() => ({ result: new Promise(() => {}), dismiss }))
const logout = vi.fn()
const makeWay = vi.fn()
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('modalService', { open: dialog, dismissAll: () => {} })
stand('accountsService', { logout, makeWay })
stand('Divurodarez', { headers: { authorization: 'Token true' } })
stand('commonUtils', { updateMixpanelText: () => {} })
const { appStorage } = Orvia.services

// This fakes Date as well, which the idle check reads, so timers and clock advance together.
vi.useFakeTimers()
afterAll(() => { vi.useRealTimers() })
/**
 * It has to bubble: the wait behind a native screen listens on document without capture, so an
 * event that stays at the body would not end it.
 */
const touch = () => { document.body.dispatchEvent(new Event('touchstart', { bubbles: true })) }

beforeEach(() => {
  // Stops the timers, listeners and native-screen wait that the last test left behind. The mocks
  // are cleared next, which empties their calls but keeps what they return.
  Orvia.broadcast('isLoggedIn', false)
  vi.clearAllMocks()
  for (const key of ['auth_token', 'is_guest_session']) appStorage.set(key, true, { expires: SESSION_COOKIE_AGE, expirationUnit: 'seconds' })
  Orvia.broadcast('sessionStarted')
})
// Installed once for all tests; the broadcasts in beforeEach stop and start the watch.
installIdleSignOut()
registerStates([{ name: 'kinfold_switch', url: '/kinfold-switch/{username}/' }])

test('who only reads and scrolls stays signed in, and a guest stays a guest', () => {
  // Eight touches, 5 minutes apart. Each takes effect 300 ms later, within the next advance of the
  // timers.
  for (let minutes = 0; minutes < 40; minutes += 5) {
    vi.advanceTimersByTime(5 * MINUTE)
    touch()
  }
  expect([appStorage.get('auth_token'), appStorage.get('is_guest_session')]).toEqual([true, true])
  expect(dialog).not.toHaveBeenCalled()
  vi.advanceTimersByTime(IDLE_TIMEOUT)
  expect(dialog).toHaveBeenCalledOnce()
})

test('a native screen in front stops the clock until the member touches the app again', () => {
  Orvia.broadcast('usingSdk', true)
  // This touch falls within the 5 seconds of AFTERGLOW, so it doesn't count as the member's
  // return.
  touch()
  vi.advanceTimersByTime(3 * IDLE_TIMEOUT)
  vi.setSystemTime(Date.now() + IDLE_TIMEOUT)
  // noticeActivity hears this first and still allows the session's whole lifetime. Then cameBack
  // ends the wait and restarts the clock.
  touch()
  expect([dialog.mock.calls, logout.mock.calls]).toEqual([[], []])
  vi.advanceTimersByTime(IDLE_TIMEOUT)
  expect(dialog).toHaveBeenCalledOnce()
})

// The touch signs out through noticeActivity, the clock through check, which runs every second.
test.each([['first touch', touch], ['clock', () => { vi.advanceTimersByTime(1_000) }]])(
  'nor does it go on for hours while the phone sleeps behind it: the %s ends the session', (_, wake) => {
    Orvia.broadcast('usingSdk', true)
    vi.advanceTimersByTime(10_000)
    vi.setSystemTime(Date.now() + SESSION_COOKIE_AGE * 1_000)
    wake()
    expect(logout).toHaveBeenCalledOnce()
  })

test('a device that sleeps past the end of the session keeps nobody signed in, wherever the last or the first touch falls', () => {
  /** Moves the clock without running timers. */
  const sleep = (minutes: number) => { vi.setSystemTime(Date.now() + minutes * MINUTE) }
  // Only 800 ms of timers run in this test, too few for a check after the restart, so the touches
  // alone must notice the time.
  sleep(10)
  touch()
  vi.advanceTimersByTime(500)
  sleep(14.9)
  touch()
  expect(logout).not.toHaveBeenCalled()
  // The device falls asleep before the debounce of the last touch is over.
  sleep(20)
  // The debounce fires 20 minutes late and must not restart the clock, or the next touch would
  // find a fresh session.
  vi.advanceTimersByTime(300)
  touch()
  expect(logout).toHaveBeenCalledOnce()
  expect(dialog).not.toHaveBeenCalled()
})

test('nor does a message that leads to a relative keep anybody signed in', async () => {
  // False means that the transition was refused.
  const open = (username: string) => router.stateService.go('kinfold_switch', { username }).then(() => true, () => false)
  expect(await open('ben')).toBe(true)
  vi.setSystemTime(Date.now() + IDLE_TIMEOUT)
  expect(await open('nell')).toBe(false)
  expect(logout).toHaveBeenCalledOnce()
})

// After a sleep, check signs out without an argument; a countdown that ran out passes on its
// result, false. Only the sleep on a real page leads back there: labs with its empty parameters,
// {} encoded as %7B%7D.
test.each([
  ['that slept: back to the page', 'labs', { next: 'labs', params: '%7B%7D' }, () => { vi.setSystemTime(Date.now() + IDLE_TIMEOUT) }],
  ['that slept where nothing was found: to the dashboard', 'page_not_found', {}, () => { vi.setSystemTime(Date.now() + IDLE_TIMEOUT) }],
  ['on which the countdown ran out: to the dashboard', 'labs', {}, () => {
    dialog.mockImplementationOnce(() => ({ result: Promise.resolve(false) as never, dismiss }))
  }],
])('where sign-in leads on a phone %s', async (_, page, wanted, leave) => {
  Object.assign(configConstant, { IS_MOBILE: 'true' })
  setOut(page, {})
  leave()
  await vi.advanceTimersByTimeAsync(IDLE_TIMEOUT)
  // Put back before the comparison, so that a failure here doesn't leave later tests on a phone.
  Object.assign(configConstant, { IS_MOBILE: '' })
  expect(logout.mock.calls[0]).toEqual([false, false, wanted])
})

test.each([
  ['that slept over a letter\'s page', () => { vi.setSystemTime(Date.now() + IDLE_TIMEOUT) }],
  ['on which the countdown ran out over it', () => {
    dialog.mockImplementationOnce(() => ({ result: Promise.resolve(false) as never, dismiss }))
  }],
])('on a phone %s, whoever it is for goes on there', async (_, leave) => {
  Object.assign(configConstant, { IS_MOBILE: 'true' })
  setOut('reset_password', {})
  leave()
  await vi.advanceTimersByTimeAsync(IDLE_TIMEOUT)
  Object.assign(configConstant, { IS_MOBILE: '' })
  // Clears the wanted page, which would otherwise carry over into the next test.
  setOut(undefined, {})
  expect([makeWay.mock.calls.length, logout.mock.calls]).toEqual([1, []])
})

test('a tab left alone follows the one in use', () => {
  // Browsers send storage events only to the other tabs, so the test has to dispatch them itself.
  const tell = (newValue: string | null) => { window.dispatchEvent(new StorageEvent('storage', { key: 'lastActive', newValue })) }
  const useOther = () => {
    appStorage.set('auth_token', true)
    localStorage.setItem('lastActive', String(Date.now()))
    tell(String(Date.now()))
  }
  for (let minutes = 0; minutes < 40; minutes += 5) {
    vi.advanceTimersByTime(5 * MINUTE)
    useOther()
  }
  expect(dialog).not.toHaveBeenCalled()

  vi.advanceTimersByTime(14 * MINUTE)
  expect(dialog).toHaveBeenCalledOnce()
  useOther()
  expect(dismiss).toHaveBeenCalledOnce()

  // The token must go first: with one still stored, the same event would only restart the clock.
  appStorage.remove('auth_token')
  tell(null)
  expect(logout).toHaveBeenCalledOnce()
})

test('other tabs hear that a session has ended, but not while somebody takes the member\'s place at once', () => {
  // The token is still stored, as when another member has signed in at once, so lastActive stays.
  Orvia.broadcast('isLoggedIn', false)
  expect(localStorage.getItem('lastActive')).not.toBeNull()
  appStorage.remove('auth_token')
  Orvia.broadcast('isLoggedIn', false)
  expect(localStorage.getItem('lastActive')).toBeNull()
})

test('late news that the last session has ended ends no new one', () => {
  window.dispatchEvent(new StorageEvent('storage', { key: 'lastActive', newValue: null }))
  expect(logout).not.toHaveBeenCalled()
})

test('a countdown whose files are lost keeps nobody signed in', async () => {
  dialog.mockImplementationOnce(() => ({ result: Promise.reject(new Error('offline')), dismiss }))
  await vi.advanceTimersByTimeAsync(IDLE_TIMEOUT - 1_000)
  expect([dialog.mock.calls.length, logout.mock.calls]).toEqual([1, []])
  // The failed dialog delays watch until IDLE_TIMEOUT, and its first check comes a second later,
  // so sign-out falls about 2 seconds into these 5.
  await vi.advanceTimersByTimeAsync(5_000)
  expect(logout).toHaveBeenCalled()
})

test('who stays by the "Back" of the phone is asked again the next time', async () => {
  // The reason is no Error, so it counts as activity and restarts the clock instead of waiting for
  // sign-out.
  dialog.mockImplementationOnce(() => ({ result: Promise.reject('back'), dismiss }))
  await vi.advanceTimersByTimeAsync(IDLE_TIMEOUT - 1_000)
  expect(dialog).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(IDLE_TIMEOUT)
  expect(dialog).toHaveBeenCalledTimes(2)
})
