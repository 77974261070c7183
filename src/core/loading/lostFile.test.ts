import { afterEach, expect, test, vi } from 'vitest'
import { needsNewPage } from './lostFile'

afterEach(() => { vi.unstubAllGlobals() })

const FILE = 'https://orvia.test/assets/labs-1a2b3c4d.js'
const GONE = { ok: false, status: 404 }

test.each([
  ['Chromium', `Failed to fetch dynamically imported module: ${FILE}`, GONE, true],
  ['Firefox', `error loading dynamically imported module: ${FILE}`, GONE, true],
  ['Safari', 'Importing a module script failed.', { ok: true, status: 200 }, true],
  ['Safari, which got a page in place of the file', "'text/html' is not a valid JavaScript MIME type.", { ok: true, status: 200 }, true],
  ['a style sheet', 'Unable to preload CSS for /assets/labs-1a2b3c4d.css', GONE, true],
  ['an overload', `Failed to fetch dynamically imported module: ${FILE}`, { ok: false, status: 503 }, false],
  ['no connection', `Failed to fetch dynamically imported module: ${FILE}`, undefined, false],
  ['any other failure', 'Cannot read properties of undefined', GONE, false],
])('only a lost file is worth a new page: %s', async (_, message, answer, isWorthIt) => {
  vi.stubGlobal('fetch', async () => answer ?? Promise.reject(new TypeError()))
  expect(await needsNewPage(new TypeError(message))).toBe(isWorthIt)
})
