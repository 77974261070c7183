/*
 * Moves fake time to two full minutes in turn and checks that `clock` shows exactly those times,
 * then stops its scope and checks that no timer is left.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { clock } from './timers'

afterEach(() => { vi.useRealTimers() })

test('what begins with a minute begins at once, whenever the page was opened, and nothing ticks on behind it', () => {
  // At 57.3 seconds the first wait is 5,000 - 2,300 = 2,700 ms, so it ends on the full minute.
  vi.useFakeTimers({ now: new Date('2027-01-05T08:43:57.300Z') })
  const page = effectScope()
  const now = page.run(clock)!
  for (const minute of ['2027-01-05T08:44:00Z', '2027-01-05T08:45:00Z']) {
    vi.advanceTimersByTime(Date.parse(minute) - Date.now())
    expect(now.value).toBe(Date.parse(minute))
  }
  page.stop()
  expect(vi.getTimerCount()).toBe(0)
})
