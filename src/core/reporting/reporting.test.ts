import { Rejection } from '@uirouter/core'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import { router } from '../router'
import '../storage/appStorage'
import { CrashlyticsService } from './crashlyticsService'
import './errorReporting'
import { installExceptionHandler } from './exceptionHandler'
import { handleError } from './viewPackageErrors'

const sentry = vi.hoisted(() => ({ captureException: vi.fn() }))
vi.mock('./late/sentry', () => sentry)

const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
const commonUtils = { isLocalServer: vi.fn(() => false), captureException: vi.fn(), subscribe: vi.fn() }
const throttle = {
  refreshOnlineStatus: async () => {}, handleFailedStatus: vi.fn(), goToNoConnection: vi.fn(),
}
stand('commonUtils', commonUtils)
stand('throttle', throttle)
const go = vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)
stand('deviceService', { isMobileApp: false })
stand('$featureFlags', { fetchedFeatureFlags: { useNPSService: true } })

const { appStorage, errorReporting, $exceptionHandler } = Orvia.services

beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  Object.assign(configConstant, { SENTRY_DSN: 'https://key@errors.test/1' })
  Orvia.rootScope.isOnline = true
})

test('reports follow the member through sign-in and sign-out', async () => {
  errorReporting.watchMember()
  appStorage.set('user_info', { uuid: 'u1', email: 'ada@sample.test', first_name: 'Ada' })
  Orvia.broadcast('isLoggedIn', true)
  $exceptionHandler(new Error('first'), 'render')
  Orvia.broadcast('isLoggedIn', false)
  errorReporting.report('second', { tags: { status: '500' }, level: 'warning' })

  await vi.waitFor(() => expect(sentry.captureException).toHaveBeenCalledTimes(2))
  const [first, whileIn] = sentry.captureException.mock.calls[0]!
  const [second, whileOut] = sentry.captureException.mock.calls[1]!
  expect(first.message).toBe('first')
  expect(whileIn).toMatchObject({
    user: { uuid: 'u1' }, extra: { is_logged_in: false, cause: 'render', featureFlags: { useNPSService: true } },
  })
  expect(whileIn).not.toHaveProperty('user.first_name')
  expect(second).toEqual(new Error('second'))
  expect(whileOut).toMatchObject({
    user: undefined, level: 'warning', tags: { status: '500' }, extra: { is_logged_in: false },
  })
})

test.each([
  ['offline', () => { Orvia.rootScope.isOnline = false }, false],
  ['on the developer\'s machine', () => { commonUtils.isLocalServer.mockReturnValueOnce(true) }, true],
  ['without an address to report to', () => { Object.assign(configConstant, { SENTRY_DSN: '' }) }, true],
])('%s an exception is not reported', async (_, arrange, isLogged) => {
  arrange()
  $exceptionHandler(new Error('Boom'))
  await new Promise((resolve) => { setTimeout(resolve, 10) })
  expect(sentry.captureException).not.toHaveBeenCalled()
  expect(vi.mocked(console.error).mock.calls.length > 0).toBe(isLogged)
})

test('going elsewhere before a page is there is not reported, other failures are', async () => {
  installExceptionHandler(createApp({}))
  for (const reason of [Rejection.superseded(), new Error('Boom')]) {
    window.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason }))
  }
  await vi.waitFor(() => expect(sentry.captureException).toHaveBeenCalled())
  expect(sentry.captureException.mock.calls.map(([error]) => error.message)).toEqual(['Boom'])
})

test.each([
  [404, 0, 0], [500, 1, 0], [503, 0, 1],
])('a view package\'s failure with %i', (status, errorPages, counted) => {
  handleError(Object.assign(new Error('Failed'), { errorResponse: { status, url: '/api/x/' } }))
  expect(commonUtils.captureException).toHaveBeenCalledWith('Failed', { status, url: '/api/x/' })
  expect(go).toHaveBeenCalledTimes(errorPages)
  expect(throttle.handleFailedStatus).toHaveBeenCalledTimes(counted)
})

test('a refused call is reported online; offline the member is told', async () => {
  handleError(new TypeError('Failed to fetch'))
  await vi.waitFor(() => expect(commonUtils.captureException).toHaveBeenCalledWith('Error due to CORS'))
  Orvia.rootScope.isOnline = false
  handleError(new TypeError('Failed to fetch'))
  await vi.waitFor(() => expect(throttle.goToNoConnection).toHaveBeenCalledOnce())
})

test.each([true, false])('crash reports name the member only where they are collected (%s)', async (isCollected) => {
  const crashReports = { isCollectionEnabled: async () => isCollected, setUserId: vi.fn(), setCustomKey: vi.fn() }
  const service = new CrashlyticsService({ deviceService: { ready: Promise.resolve({ crashReports }) } } as never)
  await service.setUserDetails({ username: 'u1', first_name: 'Ada', last_name: 'Fenwick', email: 'ada@sample.test' })
  expect([...crashReports.setUserId.mock.calls, ...crashReports.setCustomKey.mock.calls])
    .toEqual(isCollected ? [['u1'], ['Name', 'Ada Fenwick'], ['Email', 'ada@sample.test']] : [])
})
