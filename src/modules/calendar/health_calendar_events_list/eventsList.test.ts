import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/services'
import '../calendarService'
import { ATTENDED, HealthCalendarEventsListCtrl } from './HealthCalendarEventsListCtrl'

const { calendarService } = Orvia.services
const event = (event_id: number) => ({ event_id, event_type_id: 1, summary: '', is_recurring: false, status: 3, start_time: '09:00:00', end_time: '10:00:00' })
const ask = vi.spyOn(calendarService, 'getEventList')
  .mockImplementation(async ({ is_after }) => ({ events: (is_after ? { '2027-01-05': [1, 2, 3, 4, 5, 6].map(event) } : {}) as never }))
vi.spyOn(calendarService, 'getEventTypes').mockResolvedValue({})
vi.spyOn(calendarService, 'getUnregisteredFamilyMembers').mockResolvedValue([])
vi.spyOn(Orvia.services.profileService, 'getProfile').mockResolvedValue({})

async function open(params: object) {
  Orvia.rootScope.kinfoldSectionPermissions = { healthCalendar: { all: true, read: true } } as never
  const vm = effectScope().run(() => HealthCalendarEventsListCtrl(Orvia.services, { params: params as never }))!
  await flushPromises()
  return vm
}

test('six events that are marked one right after the other are all saved', async () => {
  const mark = vi.spyOn(calendarService, 'updateSingleEventStatus').mockImplementation(async (_, { status }) => ({ status }))
  const vm = await open({ date: '2027-01-05' })
  const { events } = vm.list.rows[0]!
  for (const one of events) void vm.changeStatus(one, ATTENDED)
  await flushPromises()
  expect(mark).toHaveBeenCalledTimes(6)
  expect(events.every(({ status }) => status === ATTENDED)).toBe(true)
})

test('the list begins with the last day of its timeframe, and goes on with the days before', async () => {
  ask.mockClear()
  const vm = await open({ date: '2027-01-05', filters: encodeURIComponent(JSON.stringify({ toDatetime: '2026-12-20' })) })
  await vm.list.earlier()
  const [first, second] = ask.mock.calls.map(([query]) => query)
  expect(first).toMatchObject({ from_datetime: '2026-12-20T00:00:00', is_after: true })
  expect(second).toMatchObject({ is_after: false })
})
