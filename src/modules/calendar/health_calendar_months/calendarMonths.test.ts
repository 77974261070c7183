/*
 * Checks where the month calendar begins when the wanted day lies inside or outside the platform's
 * limits, and what it shows when the filter cannot be resolved. The mocked answer has limits from
 * February 10, 2026 to March 31, 2027.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/services'
import '../calendarService'
import { healthCalendarMonthsCtrl } from './healthCalendarMonthsCtrl'

const { calendarService, profileService } = Orvia.services
vi.spyOn(calendarService, 'getEventTypes').mockResolvedValue({})
vi.spyOn(profileService, 'getProfile').mockResolvedValue({ id: 101, user: { full_name: 'Ada Fenwick' } })
const family = vi.spyOn(calendarService, 'getUnregisteredFamilyMembers').mockResolvedValue([])
const ask = vi.spyOn(calendarService, 'getCalendarEventListMonths')
  .mockResolvedValue({ event_dates: ['2027-03-31'], backward_limit: '2026-02-10', forward_limit: '2027-03-31' })

async function open(params: object) {
  const vm = effectScope().run(() => healthCalendarMonthsCtrl(Orvia.services, { params: params as never }))!
  await flushPromises()
  return vm
}

// The first date lies past the later limit and the second before the earlier one. The third is
// within both and keeps its own month.
test.each([['2027-04-03', '2027-03-01'], ['2026-01-31', '2026-02-01'], ['2026-12-24', '2026-12-01']])(
  'from %s the calendar opens with the nearest month that it has', async (date, month) => {
    const { list } = await open({ date })
    expect(list.rows[0]!.key).toBe(month)
  })

test('while nobody knows who is meant, no month looks empty', async () => {
  ask.mockClear()
  family.mockRejectedValue(new Error('No answer'))
  const { list } = await open({ filters: encodeURIComponent(JSON.stringify({ familyMember: [{ id: 101, display_text: 'Ada Fenwick' }] })) })
  // The failure comes before the request is sent, so the list holds an error and no rows, rather
  // than months without marks.
  expect([ask.mock.calls.length, list.rows.length, !!list.error]).toEqual([0, 0, true])
})
