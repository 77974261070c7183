import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import '@/services'
import '../doctorsService'
import { VirtualHealthProgramCtrl } from './VirtualHealthProgramCtrl'
import './virtualHealthService'

vi.mock('@/core/leadOn', () => ({ leadOn: vi.fn() }))

afterEach(() => { vi.useRealTimers() })
const open = (day: string, time_start: string, time_end: string, timezone = 'America/New_York') => [{ day, time_start, time_end, timezone }]
const isOpenAt = (now: string, availability: ReturnType<typeof open>) => {
  vi.useFakeTimers({ now: new Date(now) })
  return Orvia.services.virtualHealthService.isProgramAvailableNow({ id: 1, name: 'line', availability })
}

// Monday, 7 PM in New York and 4 PM in Los Angeles
test.each([
  ['without hours', [], true],
  ['until later that day', open('EVERYDAY', '09:00 AM', '08:00 PM'), true],
  ['until two hours ago', open('EVERYDAY', '09:00 AM', '05:00 PM'), false],
  ['still, further west', open('Monday', '09:00 AM', '05:00 PM', 'America/Los_Angeles'), true],
  ['on another day', open('Tuesday', '12:00 AM', '11:59 PM'), false],
])('a program is open %s', (_, availability, isOpen) => {
  expect(isOpenAt('2027-01-05T00:00:00Z', availability)).toBe(isOpen)
})

test.each([
  ['the night before', '2027-03-13T06:00:00-05:00', false], ['as it begins', '2027-03-13T19:00:00-05:00', true],
  ['after midnight, before the clocks change', '2027-03-14T01:59:00-05:00', true], ['after they have changed', '2027-03-14T06:59:00-04:00', true],
  ['when it has ended', '2027-03-14T07:01:00-04:00', false], ['the night after', '2027-03-14T19:00:00-04:00', false],
])('a window of a Saturday night: %s', (_, now, isOpen) => {
  expect(isOpenAt(now, open('Saturday', '07:00 PM', '07:00 AM'))).toBe(isOpen)
})

test('only a program that isn\'t offered leads on, not one that can\'t be asked for', async () => {
  const ask = vi.spyOn(Orvia.services.dynamicSettingsService, 'memberDynamicSettings').mockRejectedValueOnce(new Error('500'))
  const { opening } = effectScope().run(() => VirtualHealthProgramCtrl(Orvia.services, { params: { id: 1 } }))!
  await vi.waitUntil(() => opening.error)
  expect(leadOn).not.toHaveBeenCalled()
  ask.mockResolvedValue({ client_info: { telemedicine_partners: [{ id: 2, name: 'line' }] } } as never)
  await opening.load()
  expect(leadOn).toHaveBeenCalledExactlyOnceWith('doctors_list')
})
