/*
 * Drives the suggestions with fake timers and answers of different speed, then checks how the mark
 * moves.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useSuggestions } from './useSuggestions'

beforeEach(() => { vi.useFakeTimers() })
afterEach(() => { vi.useRealTimers() })

test('a slow answer to an older text does not replace the newer one', async () => {
  const delays: Record<string, number> = { hea: 5000, heart: 10 }
  const getData = vi.fn((text: string) => new Promise<string[]>((resolve) => {
    setTimeout(() => resolve([text]), delays[text])
  }))
  const { items, isAsking, ask, move, active } = useSuggestions(getData)
  // "he" is replaced within the pause, so it is never requested. "hea" is requested, but its
  // answer comes after that of "heart" and is dropped.
  ask('he')
  ask('hea')
  await vi.advanceTimersByTimeAsync(1000)
  expect(isAsking.value).toBe(true)
  ask('heart')
  await vi.advanceTimersByTimeAsync(10000)
  expect(getData.mock.calls).toEqual([['hea'], ['heart']])
  expect(items.value).toEqual(['heart'])
  expect(isAsking.value).toBe(false)

  expect(active.value).toBe(-1)
  // One suggestion makes two places, counting "none": the mark goes from -1 to 0 and then back to
  // -1.
  move(1)
  expect(active.value).toBe(0)
  move(1)
  expect(active.value).toBe(-1)
})
