/*
 * Runs the fingerprint sign-in against made-up phones, each a set of plugins that a test puts
 * together. The secure store is a map outside the service, so a second service built on it acts
 * like the app after a restart. The tests cover which failure a member is told about, the life of
 * stored credentials, and what releases them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import type { FingerprintHardware, NativeShell, SecureStore } from './bridge'
import { SecureStorageService } from './secureStorageService'

const KINDS = OV_CONSTANTS.NOTIFY_MODAL_TEXT_TYPES
const captureException = vi.fn()
const touchIdAdd = vi.fn()
const touchIdDelete = vi.fn(async () => {})
/**
 * The casts let a stub with just the methods needed here take the place of a whole service.
 */
const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
stand('commonUtils', { captureException })
stand('touchIdService', { touchIdAdd, touchIdDelete })

const kept = new Map<string, string>()
/**
 * Each store made here works on the same `kept`. `opened` decides whether the phone lets the store
 * be used at all.
 */
const keyChain = (opened = Promise.resolve()): NativeShell['secureStorage'] => ({
  create: (): SecureStore => ({
    opened,
    keys: async () => [...kept.keys()],
    async get(key) {
      // A missing key rejects, so code that reads before it has checked `keys()` fails here.
      if (!kept.has(key)) throw new Error('missing')
      return kept.get(key)!
    },
    set: async (key, value) => { kept.set(key, value) },
    remove: async (key) => { kept.delete(key) },
  }),
})
const hardware = (isHardwareDetected: boolean, hasEnrolledFingerprints: boolean): FingerprintHardware =>
  ({ isAvailable: isHardwareDetected && hasEnrolledFingerprints, isHardwareDetected, hasEnrolledFingerprints })
/**
 * By default there is a sensor with a finger set up, but `encrypt` answers without
 * `withFingerprint`, as if something else had unlocked the phone.
 */
const android = (found = hardware(true, true), withFingerprint?: string): Partial<NativeShell> => ({
  secureStorage: keyChain(),
  fingerprint: { isAvailable: async () => found, encrypt: async () => ({ withFingerprint }) },
})
const noKeyChain = () => {
  const refused = Promise.reject(new Error('no screen lock'))
  // The table of phones is built long before a test awaits this promise. Without a handler, the
  // rejection would count as unhandled.
  refused.catch(() => {})
  return { secureStorage: keyChain(refused) }
}

function on(phone: Partial<NativeShell>) {
  stand('deviceService', { ready: Promise.resolve(phone) })
  return new SecureStorageService(Orvia.services)
}
beforeEach(() => {
  vi.clearAllMocks()
  // Clearing mocks forgets their calls, but needn't undo a rejection set by an earlier test, so
  // the normal answer is set again.
  touchIdAdd.mockResolvedValue(undefined)
  kept.clear()
  localStorage.clear()
})

test.each([
  ['an iPhone without a finger or face set up', KINDS.FINGERPRINT_NOT_ADDED, true,
    { secureStorage: keyChain(), touchId: { isAvailable: async () => { throw new Error('none') } } as never }],
  ['a phone that knows neither', KINDS.HARDWARE_NOT_FOUND, false, { secureStorage: keyChain() }],
  ['Android without a sensor or key chain', KINDS.HARDWARE_NOT_FOUND, false,
    { ...android(hardware(false, false)), ...noKeyChain() }],
  ['Android without a finger or key chain', KINDS.FINGERPRINT_NOT_ADDED, true,
    { ...android(hardware(true, false)), ...noKeyChain() }],
  ['Android without a key chain', KINDS.STORAGE_NOT_AVAILABLE, true, { ...android(), ...noKeyChain() }],
])('%s is told as %s', async (_, kind, isReported, phone) => {
  // Where sensor or finger is missing as well as the key chain, the member is told about the
  // former. A phone without a sensor is nothing to report, so `captureException` stays unused for
  // it.
  await expect(on(phone).touchIdAvailable).rejects.toBe(kind)
  expect(captureException).toHaveBeenCalledTimes(isReported ? 1 : 0)
})

test('credentials are found again after a restart, until they are removed here and at the server', async () => {
  const { token } = await on(android()).setTouchSignUpCredentials('ada@sample.test')
  expect(touchIdAdd).toHaveBeenCalledWith({ touch_id: token })

  // A new service has no state in memory, so what it finds must come from the store.
  const later = on(android())
  expect(await later.getCredentials()).toEqual({ username: 'ada@sample.test', token })
  await later.removeCredentials()
  expect(touchIdDelete).toHaveBeenCalledWith({ touch_id: token })
  await expect(later.getCredentials()).rejects.toBe('Touch Id not setup')
})

test('nothing stays behind when the server refuses the token', async () => {
  touchIdAdd.mockRejectedValue(new Error('400'))
  await expect(on(android()).setTouchSignUpCredentials('ada@sample.test')).rejects.toBe(KINDS.API_ERROR)
  // Both traces count: the values in the secure store and the flag in `localStorage`.
  expect([kept.size, localStorage.getItem('touchIdEnabled')]).toEqual([0, null])
})

test('only a finger gives the credentials free, not the screen lock', async () => {
  await expect(on(android()).checkToken('ada', 't')).rejects.toBe(KINDS.ERROR)
  // `undefined` picks the default hardware, so the two calls differ only in the answer of
  // `encrypt`.
  expect(await on(android(undefined, 'yes')).checkToken('ada', 't')).toEqual({ username: 'ada', token: 't' })
})
