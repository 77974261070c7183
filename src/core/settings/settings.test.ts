/*
 * Runs the settings service, the loading step and the emergency banner against mocks, with a
 * single `get` as the end of the requests. The tests queue answers there, then check `rootScope`,
 * the number of requests and what was kept. The service is one instance for all tests, so its
 * caches outlast a test: order matters, and a test that needs a fresh request may have to clear a
 * cache first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { refreshEmergencyBanner } from '../guard/emergencyBanner'
import { Orvia } from '../orvia'
import { ApiError } from '../rest/client'
import '../loading/appLoading'
import '../storage/appStorage'
import './dynamicSettingsService'

const { rootScope } = Orvia
/**
 * Hands back the very object it registers, so a test can later change `device.isMobileApp` or
 * `network.online` for the code that holds this object.
 */
const stand = <T extends object>(name: string, service: T) => {
  Orvia.service(name as never, () => service as never)
  return service
}
const get = vi.fn<() => Promise<object>>()
const failure = (status: number) => new ApiError(status, {
  status, data: {}, config: { url: '', method: 'GET', params: {} },
})
// Both chains end in the same `get`, so queued answers go out in the order of the requests,
// whatever these ask for.
stand('Divurodarez', { one: () => ({ inBackground: () => ({ get, forEverybody: () => ({ get }) }) }) })
stand('throttle', { forgetServerBusyCount: () => {}, openNoConnectionModalOnce: () => {} })
const device = stand('deviceService', { isMobileApp: false })
const network = stand('networkService', { online: true })
stand('$featureFlags', { areFeatureFlagsInitialized: () => true, fetch: () => true })
const { trackEvent } = stand('mixPanelService', { trackEvent: vi.fn() })
const { openApiFailureModal } = stand('commonUtils', {
  getExpectedExceptionStatusCodes: () => [503], openApiFailureModal: vi.fn(() => ({ result: new Promise(() => {}) })),
})
const { appLoading, dynamicSettingsService: settings } = Orvia.services

beforeEach(() => {
  get.mockReset()
  rootScope.appLoading = false
})

// Four requests are the first one and three retries. 503 is in the expected list above, and 426
// counts as an old phone app; neither is retried.
test.each([
  ['a busy server is told elsewhere', 503, 1, false],
  ['so is an old version of the phone app', 426, 1, false, true],
  ['any other failure is tried again, then told', 500, 4, true],
])('%s', async (_, status, requests, isTold, isMobileApp = false) => {
  Object.assign(device, { isMobileApp })
  get.mockImplementation(async () => { throw failure(status) })
  appLoading.waiting()
  // `waiting()` isn't awaited, so the retries have these 10 ms to finish before the counts are
  // read.
  await new Promise((done) => setTimeout(done, 10))
  expect(get).toHaveBeenCalledTimes(requests)
  expect(openApiFailureModal).toHaveBeenCalledTimes(isTold ? 1 : 0)
  expect(rootScope.appLoading).toBe(isTold)
})

// Four calls make three requests, since the last comes from the cache, yet listeners and tracking
// run twice, once per anonymous call.
test('the anonymous settings are fetched once and applied for every caller, but a member\'s client keeps its names and has no chat', async () => {
  const heard = vi.fn()
  Orvia.listen('anonymousSettingAPIResponse', heard)
  get.mockResolvedValue({
    app_name: 'Orvia', kinfold_term: 'Kinfold', live_chat_disabled: false, support_email: 'a@b.test',
    throttle_modal_settings: { expected_exception_status_codes: [500] },
  })
  await settings.anonymousDynamicSettings()
  get.mockResolvedValue({ app_name: 'Velmont', client_info: { kinfold_term: 'Circle' } })
  await settings.memberDynamicSettings()
  get.mockResolvedValue({ live_chat_disabled: true })
  await settings.clientConfigurations()
  // Emptied so that the last call has to put it back from the cache.
  rootScope.supportEmail = undefined
  await settings.anonymousDynamicSettings()
  expect(get).toHaveBeenCalledTimes(3)
  expect(heard).toHaveBeenCalledTimes(2)
  expect(rootScope).toMatchObject({ appName: 'Velmont', kinfold_term: 'Circle', liveChatDisabled: true, supportEmail: 'a@b.test' })
  // The second application must not add -1 and 0 again.
  expect(rootScope.expected_exception_status_codes).toEqual([500, -1, 0])
  expect(trackEvent).toHaveBeenCalledTimes(2)
  // Listeners of the settings switch analytics on or off, so they run before the first event.
  expect(trackEvent).toHaveBeenCalledAfter(heard)
})

test('a client that says nothing about the chat has it only where the platform does, whichever answer comes first', async () => {
  settings.clearAnonymousSettingsCache()
  settings.clearClientConfigurationsCache()
  get.mockResolvedValueOnce({ live_chat_disabled: true }).mockResolvedValueOnce({ live_chat_disabled: null })
  // Only two answers are queued, so the third step has to use the cache. `call` is needed because
  // a method taken out of its object loses `this`.
  for (const ask of [settings.anonymousDynamicSettings, settings.clientConfigurations, settings.anonymousDynamicSettings]) {
    rootScope.liveChatDisabled = undefined
    await ask.call(settings)
    expect(rootScope.liveChatDisabled).toBe(true)
  }
})

test('settings that arrive after sign-out leave nothing behind', async () => {
  let arrive!: (record: object) => void
  get.mockReturnValueOnce(new Promise((resolve) => { arrive = resolve }))
  const asked = settings.memberDynamicSettings()
  // Has to come while the request is still under way; after `arrive` it would no longer test a
  // late answer.
  settings.clearMemberDynamicSettingsCache()
  arrive({ member_info: { health_journey_id: 7 } })
  await asked
  expect(settings.memberSettings).toBeNull()
  expect(Orvia.services.appStorage.get('my_health_journey_id')).toBeUndefined()
})

test('what failed stays so for one screen, and is asked again by the next, or by a press', async () => {
  // The features are awaited first, so the 403 below goes to them and the 500 to the member
  // settings.
  const ask = async () => [
    await settings.clientFeatures(), await settings.memberDynamicSettings().catch(({ status }: ApiError) => status),
  ]
  settings.clearMemberDynamicSettingsCache()
  get.mockRejectedValueOnce(failure(403)).mockRejectedValueOnce(failure(500)).mockResolvedValue({ labs: {} })
  expect(await ask()).toEqual([{ status: 403 }, 500])
  expect(await ask()).toEqual([{ status: 403 }, 500])
  settings.forgetFailures()
  expect(await ask()).toMatchObject([{ labs: {} }, { labs: {} }])
  settings.forgetFailures()
  await ask()
  // Two requests fail and two succeed after the first `forgetFailures`. The second one leaves good
  // answers cached, so the count stays 4.
  expect(get).toHaveBeenCalledTimes(4)

  settings.clearMemberDynamicSettingsCache()
  get.mockRejectedValueOnce(failure(500))
  await ask()
  dispatchEvent(new Event('click'))
  expect(await ask()).toMatchObject([{ labs: {} }, { labs: {} }])
})

test.each([
  ['stays while nobody can tell whether the client wants it', async () => { throw failure(500) }, true],
  ['goes where the client has switched it off', async () => ({ general_settings: { enable_emergency_banner: false } }), false],
])('the emergency banner %s', async (_, features, shows) => {
  settings.clearClientFeaturesCache()
  settings.clearClientConfigurationsCache()
  // Queued in this order, the features answer goes to the banner code's first request and the
  // configurations to its second.
  get.mockImplementationOnce(features).mockResolvedValueOnce({
    emergency_banner_settings: { enable_emergency_banner: null, text: 'Call 911.', spanish_text: '' },
  })
  Object.assign(rootScope, { currentLangCode: 'es', showEmergencyBanner: true })
  refreshEmergencyBanner()
  await vi.waitFor(() => expect(rootScope.EMERGENCY_BANNER_SETTINGS).toMatchObject({ banner_text: 'Call 911.' }))
  expect(rootScope.showEmergencyBanner).toBe(shows)
})

test('a phone that starts offline asks once it is online', async () => {
  Object.assign(device, { isMobileApp: true })
  network.online = false
  appLoading.waiting()
  // Lets a timer turn pass, or the next check would hold before the code had a chance to run.
  await new Promise((done) => setTimeout(done))
  expect(rootScope.appLoading).toBe(false)
  network.online = true
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(rootScope.appLoading).toBe(true))
})
