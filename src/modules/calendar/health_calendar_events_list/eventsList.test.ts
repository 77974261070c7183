/*
 * Checks which requests the day list sends while it is opened, scrolled, searched and filtered,
 * and what it keeps of the answers. The controller is real, while the calendar and profile calls
 * are spies shared by the whole file. `mockClear` forgets the calls but not the answers, so what
 * one test sets as an answer also holds for the tests after it.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/services'
import '../calendarService'
import { ATTENDED, HealthCalendarEventsListCtrl } from './HealthCalendarEventsListCtrl'

const { calendarService } = Orvia.services
const event = (event_id: number) => ({ event_id, event_type_id: 1, summary: '', is_recurring: false, status: 3, start_time: '09:00:00', end_time: '10:00:00' })
/**
 * Going down, the answer is six events on January 5 whatever day is asked for; going up, it is
 * empty.
 */
const ask = vi.spyOn(calendarService, 'getEventList')
  .mockImplementation(async ({ is_after }) => ({ events: (is_after ? { '2027-01-05': [1, 2, 3, 4, 5, 6].map(event) } : {}) as never }))
vi.spyOn(calendarService, 'getEventTypes').mockResolvedValue({})
vi.spyOn(calendarService, 'getUnregisteredFamilyMembers').mockResolvedValue([])
vi.spyOn(Orvia.services.profileService, 'getProfile').mockResolvedValue({})

async function open(params: object) {
  Orvia.rootScope.kinfoldSectionPermissions = { healthCalendar: { all: true, read: true } } as never
  // The effect scope gives the controller's computed values and watchers an owner outside a
  // component.
  const vm = effectScope().run(() => HealthCalendarEventsListCtrl(Orvia.services, { params: params as never }))!
  await flushPromises()
  return vm
}

test('six events that are marked one right after the other are all saved', async () => {
  // The sixth answer is null, which covers the fallback to the requested status.
  const mark = vi.spyOn(calendarService, 'updateSingleEventStatus').mockImplementation(async (id, { status }) => id === 6 ? null as never : { status })
  const vm = await open({ date: '2027-01-05' })
  const { events } = vm.list.rows[0]!
  // Not awaited, so that the later marks are sent while the first ones are still under way.
  for (const one of events) void vm.changeStatus(one, ATTENDED)
  await flushPromises()
  expect(mark).toHaveBeenCalledTimes(6)
  expect(events.every(({ status }) => status === ATTENDED)).toBe(true)
})

// January 5 lies after the end of the timeframe, so the first request moves back to the start of
// December 20.
test('the list begins with the last day of its timeframe, and goes on with the days before', async () => {
  ask.mockClear()
  const vm = await open({ date: '2027-01-05', filters: encodeURIComponent(JSON.stringify({ toDatetime: '2026-12-20' })) })
  await vm.list.earlier()
  const [first, second] = ask.mock.calls.map(([query]) => query)
  expect(first).toMatchObject({ from_datetime: '2026-12-20T00:00:00', is_after: true })
  expect(second).toMatchObject({ is_after: false })
})

// The opened day wins over the start of the timeframe, December 20, as long as `restart` has not
// been called.
test('a day within the timeframe comes first, until the member asks anew', async () => {
  ask.mockClear()
  const vm = await open({ date: '2027-01-05', filters: encodeURIComponent(JSON.stringify({ fromDatetime: '2026-12-20' })) })
  // Typing alone must not change the search: the request for earlier days still goes out without a
  // text, and only the one after `restart` holds 'walk'.
  vm.searchText = 'walk'
  await vm.list.earlier()
  vm.restart()
  await flushPromises()
  expect(ask.mock.calls.map(([{ from_datetime, search_text }]) => [from_datetime, search_text]))
    .toEqual([['2027-01-05T00:00:00', undefined], ['2027-01-04T23:59:59', undefined], ['2026-12-20T00:00:00', 'walk']])
})

// The 25 events fill the answer, so January 7 may be cut short and is dropped, which leaves
// January 5 as the only row.
test('an answer that ends within a day leaves it to the next one', async () => {
  const full = { '2027-01-05': [event(1)], '2027-01-07': Array.from({ length: 24 }, (_, at) => event(at + 2)) }
  ask.mockClear().mockResolvedValueOnce({ events: full as never })
  const vm = await open({ date: '2027-01-05' })
  expect(vm.list.rows.map(({ date }) => date)).toEqual(['2027-01-05'])
  // If an answer holds only one day, more of it is requested.
  const day = Array.from({ length: 30 }, (_, at) => event(at + 2))
  // Cuts the day to the requested count, so the 30 events come whole only after the count has been
  // raised.
  ask.mockImplementation(async ({ result_count }) => ({ events: { '2027-01-07': day.slice(0, result_count) } as never }))
  await vm.list.more()
  // The request has to start no later than the dropped day, or its events would be lost. ISO texts
  // can be compared directly.
  expect(ask.mock.lastCall![0].from_datetime! <= '2027-01-07').toBe(true)
  expect(vm.list.rows[1]!.events).toHaveLength(30)
  // Remains the answer for the tests that follow, unless they set their own.
  ask.mockResolvedValue({})
})

// Both entries bear the same name, so only the id tells them apart. Id 0 is sent by name in
// `family_members`, while 101, the id in the profile, sets `user_selected` instead.
test('a relative with the name of the member is somebody else', async () => {
  vi.mocked(calendarService.getUnregisteredFamilyMembers).mockResolvedValue(['Ada Fenwick'])
  vi.mocked(Orvia.services.profileService.getProfile).mockResolvedValue({ id: 101, user: { full_name: 'Ada Fenwick' } })
  const asked = async (...ids: number[]) => {
    const familyMember = ids.map((id) => ({ id, display_text: 'Ada Fenwick' }))
    await open({ filters: encodeURIComponent(JSON.stringify({ familyMember })) })
    const { family_members, user_selected } = ask.mock.lastCall![0]
    return [family_members, user_selected]
  }
  expect(await asked(0)).toEqual([['Ada Fenwick'], undefined])
  expect(await asked(101)).toEqual([[], true])
  expect(await asked(0, 101)).toEqual([['Ada Fenwick'], true])
})

// Opening takes two requests, as January 5 alone fills the first. With that day as the limit,
// `more` sends nothing. With January 6 it asks once more, gets the empty answer set by an earlier
// test, and the list is complete.
test('nothing is asked for beyond the last day that the platform answers for', async () => {
  const days = { events: { '2027-01-05': Array.from({ length: 25 }, (_, at) => event(at)) } as never, backward_limit: '2026-01-05' }
  for (const [forward_limit, asked] of [['2027-01-05', 2], ['2027-01-06', 3]] as const) {
    // The day alone fills the first answer.
    ask.mockClear().mockResolvedValueOnce({ ...days, forward_limit }).mockResolvedValueOnce({ ...days, forward_limit })
    const vm = await open({ date: '2027-01-05' })
    await vm.list.more()
    expect(ask).toHaveBeenCalledTimes(asked)
    expect(vm.list.isComplete).toBe(true)
  }
})

test('a timeframe that ends before it begins changes nothing yet', async () => {
  const vm = await open({ date: '2027-01-05', filters: encodeURIComponent(JSON.stringify({ toDatetime: '2027-02-01' })) })
  ask.mockClear()
  // March 1 lies after the end on February 1, so the change must not reach the list.
  vm.filter.change({ fromDatetime: '2027-03-01' })
  expect(ask).not.toHaveBeenCalled()
  await vm.list.restart()
  // If the new start were already in use, the first day would be pushed to February 1 instead of
  // staying January 5.
  expect(ask.mock.lastCall![0]).toMatchObject({ from_datetime: '2027-01-05T00:00:00', to_datetime: '2027-02-01T23:59:59' })
})

// Guards against dates that are changed in place: going up subtracts a day and moves to its end,
// which must not shift the day that a restart begins with.
test('a list without later events begins with the same day each time', async () => {
  ask.mockClear().mockResolvedValue({ events: {} })
  const vm = await open({ date: '2027-01-05' })
  for (const searchText of ['walk', '']) {
    await vm.list.earlier()
    Object.assign(vm, { searchText })
    vm.restart()
    await flushPromises()
  }
  // One request for opening, then one upwards and one after the restart for each of the two texts.
  expect(ask.mock.calls.map(([{ from_datetime }]) => from_datetime)).toEqual([
    '2027-01-05T00:00:00', '2027-01-04T23:59:59', '2027-01-05T00:00:00', '2027-01-04T23:59:59', '2027-01-05T00:00:00'])
})
