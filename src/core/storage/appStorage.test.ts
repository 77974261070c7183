/*
 * Runs both storages on fake time, so lifetimes pass without waiting. `advanceTimersByTime` stands
 * for time that passes while the app runs, `setSystemTime` for a system clock that jumps by
 * itself. The memory storage is tried with both, as an entry ends when either of its two clocks
 * has run out. The browser storage works on the document's cookies and `sessionStorage`, which
 * outlive a single store object.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '../constants'
import { BrowserStorage, MemoryStorage } from './appStorage'

beforeEach(() => { vi.useFakeTimers() })
afterEach(() => { vi.useRealTimers() })

const seconds = (expires: number) => ({ expires, expirationUnit: 'seconds' as const })

describe('on the phone', () => {
  test('writing a key again restarts its lifetime', () => {
    const store = new MemoryStorage()
    store.set('auth_token', 't', seconds(5))
    vi.advanceTimersByTime(3_000)
    store.set('auth_token', 't', seconds(5))
    // The second write at 3 s moves the end from 5 s to 8 s. This stops at 7.999 s; the next
    // millisecond reaches the end, which already counts as expired.
    vi.advanceTimersByTime(4_999)
    expect(store.get('auth_token')).toBe('t')
    vi.advanceTimersByTime(1)
    expect(store.get('auth_token', 'gone')).toBe('gone')
  })

  test('what is written anew without a lifetime stays as long as the last value would have', () => {
    const store = new MemoryStorage()
    store.set('key', 'old', seconds(5))
    store.set('key', 'new')
    vi.advanceTimersByTime(4_999)
    expect(store.get('key')).toBe('new')
    vi.advanceTimersByTime(1)
    expect(store.get('key')).toBeUndefined()
  })

  test('what ran out while the phone slept, and no timer with it, is gone; what is written anew stays', () => {
    const store = new MemoryStorage()
    store.set('auth_token', 't', seconds(1_800))
    store.set('draft', 'old', seconds(1_800))
    // Moves `Date.now()` but not `performance.now()`, and fires no timer, so only the comparison
    // with the system time can find the end.
    vi.setSystemTime(Date.now() + 1_800_000)
    expect(store.get('auth_token')).toBeUndefined()
    // `set` must drop the expired entry first. Otherwise the new draft, which has no lifetime of
    // its own, would take over the end that has passed and be gone at the next read.
    store.set('draft', 'new')
    vi.advanceTimersByTime(1_800_000)
    expect(store.get('draft')).toBe('new')
  })

  test('a clock that is set back gives no session more time', () => {
    const store = new MemoryStorage()
    store.set('auth_token', 't', seconds(1_800))
    // By the system time alone the token would now last 10.5 hours. `performance.now()` isn't set
    // back and ends it after the 1,800 s.
    vi.setSystemTime(Date.now() - 36_000_000)
    vi.advanceTimersByTime(1_800_000)
    expect(store.get('auth_token')).toBeUndefined()
  })

  test('a lifetime of months isn’t over at once', () => {
    const store = new MemoryStorage()
    // These 1,440 hours are 5,184,000,000 ms, more than the 2,147,483,647 ms that `setTimeout` can
    // hold; a timer for them would fire at once.
    store.set('key', 1, { expires: 24 * 60, expirationUnit: 'hours' })
    vi.advanceTimersByTime(1)
    expect(store.get('key')).toBe(1)
  })

  test('a lifetime without a unit is that of a session', () => {
    const store = new MemoryStorage()
    // Without a unit the 2 itself is ignored, and `SESSION_COOKIE_AGE` in seconds applies.
    store.set('key', 1, { expires: 2 })
    vi.advanceTimersByTime(OV_CONSTANTS.numericConstants.SESSION_COOKIE_AGE * 1_000 - 1)
    expect(store.get('key')).toBe(1)
  })
})

describe('in the browser', () => {
  // A text such as "true" would be read back as a flag, so it is stored in JSON quotes; "0123" is
  // no valid JSON and needs none. Encoding makes six characters of each "é", so 3,000 of them
  // exceed the cookie limit and go to `sessionStorage`.
  test.each([
    ['a flag', false], ['a record', { name: 'Zoë; =%', list: [1, null] }], ['a text that reads like a number', '0123'],
    ['a text that reads like a flag', 'true'], ['a text that reads like a record', '{"name":"Zoë"}'], ['an empty text', ''],
    ['a text with all that cookies are parted by', ' "Zoë"; a=1, 100 %20 '], ['more than a cookie holds', { answers: 'é'.repeat(3_000) }],
  ])('%s comes back as it was written, once removed it is gone', (_, value) => {
    const store = new BrowserStorage()
    store.set('a key', value, seconds(60))
    expect(new BrowserStorage().get('a key')).toEqual(value)
    store.remove('a key')
    expect(store.get('a key', 'default')).toBe('default')
  })

  test('pages of others read a text as it stands, and what an earlier version put in quotes is the same text', () => {
    const store = new BrowserStorage()
    store.set('auth_token', 'e3b0c442', seconds(60))
    expect(document.cookie.split('; ')).toContain('auth_token=e3b0c442')
    document.cookie = `auth_token=${encodeURIComponent('"e3b0c442"')}; path=/`
    expect(store.get('auth_token')).toBe('e3b0c442')
    store.remove('auth_token')
  })

  test('large values expire like small ones, and a smaller value takes the place of a large one', () => {
    const store = new BrowserStorage()
    store.set('form', 'x'.repeat(5_000), seconds(10))
    store.set('form_2', 'x'.repeat(5_000))
    // Once the cookie is written, `set` removes the large value from `sessionStorage`.
    store.set('form_2', 'small')
    vi.advanceTimersByTime(10_000)
    expect(store.get('form')).toBeUndefined()
    expect(store.get('form_2')).toBe('small')
  })
})
