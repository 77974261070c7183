/*
 * Runs the real `FeatureFlags` over a replaced flag service, which answers from the shared
 * `service` record. Before each test the browser's storage and these answers are emptied and a new
 * instance is made, so no override or kept value carries over. A test has to call `init` before it
 * reads a flag.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import { FeatureFlags } from './featureFlags'

const service: Record<string, unknown> = {}
// Vitest moves this call above the imports. That works because `service` is read only when a flag
// is evaluated, not when the mock is made.
vi.mock('./late/rox', () => ({ setup: async () => {}, evaluate: (name: string) => service[name] }))

let flags: FeatureFlags
beforeEach(() => {
  localStorage.clear()
  for (const name in service) delete service[name]
  Object.assign(configConstant, { CLOUDBEES_API_KEY: 'key' })
  flags = new FeatureFlags({ appStorage: { get: () => ({ email: 'ada@sample.test' }) } } as never)
})

// The default's type in the flag table decides the result: 'fast' gives null because `parseInt`
// finds no number, and 0 counts as no value. 'false' by hand still wins, since overrides are
// compared as text.
test.each([
  ['on, as the service says', 'newMedicineFlow', { service: true }, true],
  ['off, as the service says', 'useEOBMfe', { service: false }, false],
  ['on by hand, whatever the service says', 'useFHIRHealthData', { service: false, byHand: 'true' }, true],
  ['off by hand', 'useEOBMfe', { service: true, byHand: 'false' }, false],
  ['a number by hand', 'heroCarouselAutoplay', { service: 0, byHand: '4000' }, 4000],
  ['no number', 'heroCarouselAutoplay', { service: 0 }, null],
  ['a number that is none', 'heroCarouselAutoplay', { byHand: 'fast' }, null],
  ['a text', 'simulateGqlError', { service: 'NetworkError' }, 'NetworkError'],
  ['a flag that nobody knows', 'noSuchFlag', { service: true }, null],
])('%s', async (_, name, { service: said, byHand }: { service?: unknown, byHand?: string }, value) => {
  await flags.init()
  service[name] = said
  if (byHand) localStorage.setItem(`flag:${name}`, byHand)
  const heard = vi.fn()
  const stop = Orvia.listen(`flag:${name}`, heard)
  expect(flags.fetch(name)).toBe(value)
  stop()
  expect(heard).toHaveBeenCalledExactlyOnceWith(value)
  expect(flags.fetchedFeatureFlags).toEqual({ [name]: value })
})

// Without a key the service isn't loaded, so the table's defaults are evaluated, for lists their
// first value.
test('without a key the standard values hold', async () => {
  Object.assign(configConstant, { CLOUDBEES_API_KEY: '' })
  await flags.init()
  expect(await flags.fetchFeatureFlags())
    .toMatchObject({ useEOBMfe: true, useNPSService: false, heroCarouselVersion: 'control' })
})

test('only the first sign-out forgets the values', async () => {
  await flags.init()
  // The first sign-out removes the values and the listener with them. In the second round the
  // value just fetched therefore stays.
  for (const left of [{}, { useNPSService: false }]) {
    flags.fetch('useNPSService')
    Orvia.broadcast('isLoggedIn', false)
    expect(flags.fetchedFeatureFlags).toEqual(left)
  }
})

test('outside production a flag is not read before its time', () => {
  expect(() => flags.fetch('useNPSService')).toThrow('FeatureFlags must be initialized before requesting flag values')
})

test('who has signed in before the service is there gets their own values from it', async () => {
  service.newMedicineFlow = true
  const starting = flags.init()
  // This call throws because `init` is still loading the service, but it leaves a mark by which
  // `init` evaluates the flags itself once it is ready.
  await flags.fetchFeatureFlags().catch(() => {})
  await starting
  expect(flags.fetchedFeatureFlags.newMedicineFlow).toBe(true)
})

test('an address sets flags by the end of their names, and clears those set before', async () => {
  void flags.init()
  await flags.override({ useNPSService: 'true' })
  // 'Divurodarez' matches the end of `useDivurodarez`, and 'nothing' matches no flag.
  // `useNPSService` is false again because each call first removes all overrides.
  await flags.override({ Divurodarez: 'true', InsuranceFlow: 'true', 'member-desktop.newMedicineFlow': 'true', nothing: 'true' })
  expect(Object.entries(flags.fetchedFeatureFlags).filter(([, value]) => value === true).map(([name]) => name))
    .toEqual(['useDivurodarez', 'newMedicineFlow', 'newInsuranceFlow'])
})
