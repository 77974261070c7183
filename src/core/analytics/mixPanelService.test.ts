/*
 * Checks what `MixPanelService` sends, under which name and to whom. One service instance with
 * fake dependencies serves the whole run, so a blacklist it has loaded stays loaded for later
 * tests. The tests steer it through shared state, namely `stored`, `Orvia.rootScope` and
 * `THEME_CONSTANTS`, which is put back before each test. They then read the calls that reached
 * `toLibrary` and `toPlatform`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import { MixPanelService } from './mixPanelService'

const toLibrary = vi.fn()
const toPlatform = vi.fn()
const stored: Record<string, unknown> = {}
const events = new MixPanelService({
  appStorage: { get: (key: string) => stored[key] },
  $featureFlags: { fetchedFeatureFlags: { useNPSService: true } },
  $mixPanel: { isOn: true, track: toLibrary },
  analyticsService: { trackEvent: toPlatform, getBlacklist: async () => ({ data: { blacklist: ['Secret'] } }) },
} as never)

/**
 * Added to every `trackEvent`, and to page events that have mapped properties.
 */
const flag = { 'flag:useNPSService': true }
/** Events are sent after `trackEvent` has returned. */
const sent = async () => {
  // `trackPageLoad` imports its table first; the timer below then lets the remaining promise steps
  // run, such as the wait for the blacklist.
  await vi.dynamicImportSettled()
  await new Promise((resolve) => { setTimeout(resolve) })
  return toLibrary.mock.calls
}

beforeEach(() => {
  vi.clearAllMocks()
  localStorage.setItem('analyticsSuperProps', '{"guest_user":true,"app":"Orvia"}')
  for (const key in stored) delete stored[key]
  Object.assign(THEME_CONSTANTS, { APP_PORTAL: 'orvia' })
  // The switches are set to undefined explicitly, as `Object.assign` would otherwise leave those
  // of the previous test in place.
  Object.assign(Orvia.rootScope, {
    mixpanelPageName: 'Support', mixpanelSectionName: 'Knowledge Center',
    enable_analytics_service: undefined, send_events_to_analytics: undefined, send_events_to_mixpanel: undefined,
  })
})

type Arguments = Parameters<MixPanelService['trackEvent']>
// In the last row `withPrefix` is false, but the portal forces the prefix. 'Labs' replaces only
// the page, while the section still comes from `rootScope`.
test.each<[string, string, Arguments, string]>([
  ['as it is', 'orvia', ['Clicked Back'], 'Clicked Back'],
  ['with page and section', 'orvia', ['Clicked Back', {}, true], 'Support - Knowledge Center - Clicked Back'],
  ['always so for Velmont', 'velmont', ['Clicked Back'], 'Support - Knowledge Center - Clicked Back'],
  ['with a page of its own', 'velmont', ['Clicked Back', {}, false, 'Labs'], 'Labs - Knowledge Center - Clicked Back'],
])('an event is named %s', async (_, APP_PORTAL, call, name) => {
  Object.assign(THEME_CONSTANTS, { APP_PORTAL })
  events.trackEvent(...call)
  expect(await sent()).toEqual([[name, flag]])
})

test('a guest\'s events carry what is known of the session', async () => {
  stored.is_guest_session = true
  events.trackEvent('Opened', { app: 'own', step: 1 })
  // The stored `app` replaces the event's own, because session properties are spread after it.
  expect(await sent()).toEqual([['Opened', { app: 'Orvia', step: 1, guest_user: true, ...flag }]])
})

// The numbers are the expected calls to the library and to the platform. Once
// `enable_analytics_service` is on, a missing switch counts as off.
test.each([
  ['the library alone, before the settings are there', {}, 1, 0],
  ['both', { enable_analytics_service: true, send_events_to_analytics: true, send_events_to_mixpanel: true }, 1, 1],
  ['the platform', { enable_analytics_service: true, send_events_to_analytics: true }, 0, 1],
  ['nobody', { enable_analytics_service: true }, 0, 0],
])('events go to %s', async (_, switches, library, platform) => {
  Object.assign(Orvia.rootScope, switches)
  events.trackEvent('Opened')
  expect([(await sent()).length, toPlatform.mock.calls.length]).toEqual([library, platform])
})

test('the blacklist is held against the whole name', async () => {
  Object.assign(Orvia.rootScope, { mixpanelPageName: 'Login Page', mixpanelSectionName: 'Login Page' })
  events.trackEvent('Clicked Email', {}, true)
  // The first event was already judged by the built-in list. With the service on, the list from
  // `getBlacklist` applies instead, and that one contains 'Secret'.
  Object.assign(Orvia.rootScope, { enable_analytics_service: true, send_events_to_mixpanel: true })
  events.trackEvent('Secret')
  expect(await sent()).toEqual([])
})

test('what is reported just before a session ends is sent before it has ended', async () => {
  Object.assign(Orvia.rootScope, { enable_analytics_service: true, send_events_to_analytics: true, send_events_to_mixpanel: true })
  events.trackEvent('Opened')
  // Gets the blacklist loaded. From then on `#dispatch` reaches both targets without an `await`,
  // which is why the next event can be checked synchronously.
  await sent()
  events.trackEvent('User Logged Out')
  expect([toLibrary.mock.lastCall?.[0], toPlatform.mock.lastCall?.[0]]).toEqual(['User Logged Out', 'User Logged Out'])
})

test('an event tells what was so when it was reported', async () => {
  const filters = { languages: ['en'] }
  events.trackEvent('Searched', { filters })
  // Changes the nested array. A shallow copy would share it and report `['en', 'es']`.
  filters.languages.push('es')
  expect(await sent()).toEqual([['Searched', { filters: { languages: ['en'] }, ...flag }]])
})

const open = (name: string, params = {}) => events.trackPageLoad({ name }, params)

test('opened screens report themselves, some with their parameters', async () => {
  open('labs', { tab: 1 })
  // The table maps `quiz` to `assessment`, so 'sleep' arrives under that name. The `tab` of `labs`
  // has no mapping and is left out.
  open('quiz_base', { quiz: 'sleep' })
  open('support', { skipPageEvent: true })
  open('no_such_screen')
  expect(await sent()).toEqual([['Go to Labs', undefined], ['Start Assessment', { assessment: 'sleep', ...flag }]])
})

test('an administrator who acts as the member stays unseen', async () => {
  stored.isAdminImpersonation = true
  events.trackEvent('Opened')
  open('labs')
  expect(await sent()).toEqual([])
})
