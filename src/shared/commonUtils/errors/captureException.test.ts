/*
 * Checks `isLocalServer` for browser and phone, each on a developer's machine and at a member's.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { configConstant } from '@/core/environment'
import { isLocalServer } from './captureException'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['the developer\'s browser', 'http://localhost:5173', false, true],
  ['the phone on the developer\'s machine', 'http://localhost:5174', true, true],
  ['a member\'s phone', 'https://localhost', true, false],
  ['a member\'s browser', 'https://app.orvia.test', false, false],
])('whether errors stay in the console: %s', (_, address, IS_MOBILE, isLocal) => {
  vi.stubGlobal('location', new URL(address))
  // This changes the shared settings object, so each row sets its own value.
  Object.assign(configConstant, { IS_MOBILE })
  expect(isLocalServer()).toBe(isLocal)
})
