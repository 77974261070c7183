/*
 * Plays through one booking while the clock moves on: submitting without a time, choosing a slot,
 * writing until the slot has passed, and booking the next one. The services are stubbed, so the
 * test can check that nothing was sent for the expired slot and what was sent in the end.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import '@/areas'
import '@/services'
import { SelectSupportCallTimeCtrl } from './SelectSupportCallTimeCtrl'

// Restores the real clock even if the test fails halfway.
afterEach(() => { vi.useRealTimers() })

test('whoever writes for too long chooses another time, and keeps the message', async () => {
  // Months count from 0, so this is 6 January, 9:00. Only `Date` is faked; real timers let
  // `flushPromises` finish.
  vi.useFakeTimers({ now: new Date(2027, 0, 6, 9), toFake: ['Date'] })
  const { profileService, supportService } = Orvia.services
  vi.spyOn(profileService, 'prePopulateProfile').mockResolvedValue({ phone: '+12025550164' })
  vi.spyOn(supportService, 'checkExistingCalendarEvents').mockResolvedValue({ events: { items: [] } } as never)
  const schedule = vi.spyOn(supportService, 'scheduleCall').mockResolvedValue({} as never)
  const vm = effectScope().run(() => SelectSupportCallTimeCtrl(Orvia.services, {
    calendarDate: { startDateTime: moment('2027-01-06T10:00'), endDateTime: moment('2027-01-06T11:00') }, myAppointments: [],
    modalInstance: {} as never,
  }))!
  await flushPromises()
  // Enter in the phone field submits the form.
  await vm.form.submit(vm.book)
  // No time is chosen yet, so `book` returns without sending or reporting a failure.
  expect(vm.booking.failure).toBeUndefined()
  vm.choose(vm.times.data![0]!)
  expect(vm.form.submitted).toBe(false)
  vm.reason = 'Where are my labs?'

  // At 9:45 the 10:00 slot is no longer offered, which leaves 10:30.
  vi.setSystemTime(new Date(2027, 0, 6, 9, 45))
  await vm.book()
  await flushPromises()
  expect(schedule).not.toHaveBeenCalled()
  expect([vm.appointmentStartTime, vm.reason, vm.times.data!.map((time) => time.format('HH:mm'))]).toEqual([undefined, 'Where are my labs?', ['10:30']])
  vm.choose(vm.times.data![0]!)
  // The phone field adds "+1", but the team dials ten digits.
  vm.phoneNumber = '+12025550143'
  await vm.book()
  expect(schedule.mock.calls).toMatchObject([[{ phone_number: '2025550143', location: 'Call user at 2025550143' }]])
})
