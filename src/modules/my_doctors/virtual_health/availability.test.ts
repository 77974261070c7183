import { afterEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import './virtualHealthService'

afterEach(() => { vi.useRealTimers() })
const open = (day: string, time_start: string, time_end: string, timezone = 'America/New_York') => [{ day, time_start, time_end, timezone }]

// Monday, 7 PM in New York and 4 PM in Los Angeles
test.each([
  ['without hours', [], true],
  ['until later that day', open('EVERYDAY', '09:00 AM', '08:00 PM'), true],
  ['until two hours ago', open('EVERYDAY', '09:00 AM', '05:00 PM'), false],
  ['still, further west', open('Monday', '09:00 AM', '05:00 PM', 'America/Los_Angeles'), true],
  ['on another day', open('Tuesday', '12:00 AM', '11:59 PM'), false],
])('a program is open %s', (_, availability, isOpen) => {
  vi.useFakeTimers({ now: new Date('2027-01-05T00:00:00Z') })
  expect(Orvia.services.virtualHealthService.isProgramAvailableNow({ id: 1, name: 'line', availability })).toBe(isOpen)
})
