import { beforeEach, expect, test, vi } from 'vitest'
import { getExpectedExceptionStatusCodes } from '@/shared/commonUtils/errors/expectedStatuses'
import { askToLeave } from '../askToLeave'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import { registerStates, router } from '../router'
import { applyAnonymousSettings } from '../settings/anonymousSettings'
import '../storage/appStorage'
import './throttle'

const { rootScope } = Orvia
const stand = <T extends object>(name: string, service: T) => {
  Orvia.service(name as never, () => service as never)
  return service
}
/** Open dialogs and pages, the latest last. */
let shown: string[]
let dismiss: () => void
const open = (what: string) => {
  shown.push(what)
  return { result: new Promise((_, reject) => { dismiss = () => reject(new Error('dismissed')) }) }
}
const network = { online: true }
stand('commonUtils', {
  getExpectedExceptionStatusCodes,
  isUserOnline: async () => network.online,
  throttleModal: (type = 'plain') => open(type),
  openNoConnectionModal: () => open('no connection'),
})
vi.spyOn(router.stateService, 'go').mockImplementation((state) => open(state as string) as never)
const device = stand('deviceService', { isMobileApp: false })
stand('$featureFlags', { areFeatureFlagsInitialized: () => false })
stand('mixPanelService', {})
const { appStorage, throttle } = Orvia.services

const settle = () => new Promise((done) => setTimeout(done))
async function fail(status = 503, url = 'https://api.test/v1.1/api/labs/') {
  throttle.handleFailedStatus(status, url)
  await settle()
}
async function failAndDismiss() {
  await fail()
  dismiss()
  await settle()
}
const settingsArrive = () => applyAnonymousSettings({ throttle_modal_settings: { throttle_feature_flag: true } })
const count = () => appStorage.get('totalCountOf5xxErrors')

throttle.start()
beforeEach(() => {
  vi.useRealTimers()
  for (const key of ['totalCountOf5xxErrors', 'timeOfFirst5xxError', 'throttleSettings']) appStorage.remove(key)
  Object.assign(rootScope, {
    isOnline: true, isAppFreezeModalOpened: false, throttle_feature_flag: undefined, statusOfEssentialAPIs: {},
    isCountOfPreExisting5xxError: false,
  })
  network.online = true
  device.isMobileApp = false
  shown = []
})

test('three failures are told one by one, the fourth freezes the app until its dialog ends', async () => {
  settingsArrive()
  for (const expected of [1, 2, 3]) {
    await failAndDismiss()
    expect(count()).toBe(expected)
  }
  await fail()
  expect(shown).toEqual(['plain', 'plain', 'plain', 'timer'])
  expect(rootScope.isAppFreezeModalOpened).toBe(true)
  dismiss()
  await settle()
  expect([rootScope.isAppFreezeModalOpened, count()]).toEqual([false, undefined])
})

const { endpoints } = OV_CONSTANTS.APIUrls
test.each([
  endpoints.kinfold_switch_choices, endpoints.dashboard_api, endpoints.client_features, endpoints.kinfold_family_invite_list,
  endpoints.kf_duplicate_alert, endpoints.portal_doctor_list, endpoints.consent_choices, endpoints.mychart.status_check,
])('what the app asks by itself stops nobody: %s', async (path) => {
  settingsArrive()
  await fail(503, `https://api.test/${path.replace(/^\/|\/$/g, '')}/`)
  expect(shown).toEqual([])
})

test('failures that come together share one look at the connection', async () => {
  const look = vi.spyOn(Orvia.services.commonUtils, 'isUserOnline')
  await Promise.all([fail(), fail(), fail()])
  expect(look).toHaveBeenCalledOnce()
  dismiss()
  await fail()
  expect(look).toHaveBeenCalledTimes(2)
})

test('failures that lie more than a window apart don\'t add up', async () => {
  settingsArrive()
  await failAndDismiss()
  await failAndDismiss()
  vi.setSystemTime(Date.now() + 61_000)
  await failAndDismiss()
  expect(count()).toBe(1)
})

test('one failure before the settings counts once more when they arrive, however often they are read', async () => {
  await failAndDismiss()
  for (let read = 0; read < 5; read++) settingsArrive()
  expect(count()).toBe(2)
  expect(shown).toEqual(['plain'])
})

test('after a reload the stored thresholds hold while the settings fail, and an app that froze before its first page starts anew', async () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  settingsArrive()
  appStorage.set('totalCountOf5xxErrors', 3)
  appStorage.set('timeOfFirst5xxError', Date.now())
  rootScope.throttle_feature_flag = undefined
  await fail()
  expect(shown).toEqual(['timer'])
  expect(reload).not.toHaveBeenCalled()
  dismiss()
  await settle()
  expect(reload).toHaveBeenCalledOnce()
})

const SETTINGS = 'https://api.test/v1.1/api/account/anonymous-settings/'
test.each([
  ['an unexpected status is not counted', 500, undefined, {}, []],
  ['neither is a call in the background', 503, 'https://api.test/v1.1/api/member-interaction/', {}, []],
  ['an essential API opens the page for it', 503, SETTINGS, {}, ['high_volume_requests_error']],
  ['offline has a page of its own', -1, undefined, { offline: true }, ['no_connection']],
  ['also for an essential API', -1, SETTINGS, { offline: true }, ['no_connection']],
  ['the phone shows a dialog instead', -1, undefined, { offline: true, phone: true }, ['no connection']],
] as [string, number, string | undefined, { offline?: boolean, phone?: boolean }, string[]][],
)('%s', async (_, status, url, { offline = false, phone = false }, outcome) => {
  network.online = !offline
  rootScope.isOnline = !offline
  device.isMobileApp = phone
  await fail(status, url)
  expect(shown).toEqual(outcome)
})

test('the phone tells by itself that it is connected: requests that get lost make no overload, nor is one taken for them', async () => {
  settingsArrive()
  device.isMobileApp = true
  network.online = false
  for (let i = 0; i < 4; i++) {
    throttle.countFailedStatus(-1, 'x', true, true)
    await settle()
  }
  await failAndDismiss()
  expect(shown).toEqual(['plain'])
})

test.each([[true, [undefined, 'timer']], [false, [undefined, undefined]]])(
  'what a form has told itself counts as an overload while there is a connection: %s', async (isOnline, expected) => {
    network.online = isOnline
    settingsArrive()
    const seen = []
    for (let i = 0; i < 4; i++) {
      throttle.countFailedStatus(-1, 'x', true, true)
      await settle()
      if (i > 1) seen.push(shown[0])
    }
    dismiss()
    await settle()
    expect(seen).toEqual(expected)
  })

test('a page keeps what is typed there, and failures are told on it', async () => {
  let isTyped = true
  askToLeave(() => isTyped)
  await fail(503, SETTINGS)
  expect(shown).toEqual(['plain'])
  dismiss()
  await settle()
  await fail()
  expect(shown).toEqual(['plain', 'plain'])
  dismiss()
  await settle()
  network.online = false
  await fail(-1)
  await fail(-1, SETTINGS)
  expect(shown.slice(2)).toEqual(['no connection', 'no connection'])
  network.online = true
  isTyped = false
  await fail(503, SETTINGS)
  expect(shown.at(-1)).toBe('high_volume_requests_error')
})

test('while an essential API fails, other failures are silent; its next answer ends that', async () => {
  await fail(503, SETTINGS)
  await fail()
  expect(shown).toEqual(['high_volume_requests_error'])
  void throttle.trackEssentialApiStatus(SETTINGS, 200)
  expect(throttle.isEssentialApiFailing()).toBe(false)
})

test('where no page tells of an essential API, because the app stood still or the page was left, other failures are told', async () => {
  rootScope.isAppFreezeModalOpened = true
  await fail(503, SETTINGS)
  rootScope.isAppFreezeModalOpened = false
  await failAndDismiss()
  expect(shown).toEqual(['plain'])

  registerStates([{ name: 'high_volume_requests_error', url: '/busy/' }, { name: 'login', url: '/login/' }])
  await fail(503, SETTINGS)
  await router.stateService.transitionTo('high_volume_requests_error')
  await router.stateService.transitionTo('login')
  await failAndDismiss()
  expect(shown).toEqual(['plain', 'high_volume_requests_error', 'plain'])
})
