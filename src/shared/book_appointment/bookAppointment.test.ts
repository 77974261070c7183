import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/services'
import '@/modules/my_doctors/doctorsService'
import { bookAppointmentCtrl } from './bookAppointmentCtrl'

const NONE = new ApiError(400, {
  status: 400, data: { data: OV_CONSTANTS.errorMessageCatalog.noAppointmentSlotAvailableError }, config: { url: '', method: 'GET', params: {} },
})
/** Nothing is free from the 7th on. */
const ask = vi.spyOn(Orvia.services.doctorsService, 'getAppointmentProviderSlots')
  .mockImplementation(async ({ start_date = '', visit_reason_code }) => {
    if (visit_reason_code === 'TRAVEL' || start_date > '2027-01-06') throw NONE
    return [{ date: '2027-01-06', time: '14:00:00' }, { date: '2027-01-06', time: '15:00:00' }]
  })
const pick = () => effectScope().run(() => bookAppointmentCtrl({
  provider: {}, nextAvailableAppointment: '2027-01-05T15:00:00Z', mixPanelParentEvent: '',
  reasons: { Physical: { 'In Person': { code: 'PHYS' } }, Travel: { 'In Person': { code: 'TRAVEL' } } },
}))!

test('whoever has once found a free time goes on choosing days, however many have none', async () => {
  vi.useFakeTimers({ now: new Date('2027-01-05T15:00:00Z'), toFake: ['Date'] })
  const vm = pick()
  vm.chooseReason('Physical')
  await flushPromises()
  expect([vm.day, vm.ofDay.length]).toEqual(['2027-01-06', 2])
  for (const day of ['2027-01-07', '2027-01-08']) {
    vm.chooseDay(day)
    await flushPromises()
    expect([vm.day, vm.ofDay.length, vm.notice]).toEqual([day, 0, undefined])
  }
  vm.chooseReason('Travel')
  await flushPromises()
  expect(String(vm.notice)).toContain('no appointments of this type')
})

test('a time that somebody else has taken is no longer chosen', async () => {
  const vm = pick()
  vm.chooseReason('Physical')
  await flushPromises()
  vm.choose(vm.ofDay[0]!)
  expect(vm.isComplete).toBe(true)
  ask.mockResolvedValueOnce([{ date: '2027-01-06', time: '15:00:00' }])
  await vm.chooseAgain()
  expect([vm.time, vm.isComplete, vm.ofDay.length]).toEqual([undefined, false, 1])
})

test('an appointment stays at its place: where that takes no bookings any more, the practice is called', async () => {
  ask.mockClear()
  const move = (place?: { id: number }) => effectScope().run(() => bookAppointmentCtrl({
    provider: { phone: '+12055550134' }, place, places: [{ id: 32 }], reason: { code: 'PHYS' }, mixPanelParentEvent: '',
  }))!
  const vm = move()
  await flushPromises()
  expect([ask.mock.calls, vm.times]).toEqual([[], []])
  expect(String(vm.notice)).toContain('tel:+12055550134')
  move({ id: 32 })
  await flushPromises()
  expect(ask).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ practice_location: 32 }))
})
