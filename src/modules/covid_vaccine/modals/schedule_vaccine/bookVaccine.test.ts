/*
 * Runs the booking dialog's controller with stubbed requests and checks what is sent, which step
 * shows and where a refusal or a lost answer leads. `choosing` opens it for a second dose, which
 * starts at the times, and returns once the first requests have settled. The tests then pick a
 * time and call `book`. Some hold an answer back with a promise of their own to look at the state
 * in between. Nothing here restores the spies, so mocks whose calls are counted need a reset or a
 * clear where earlier tests used them.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { EffectScope } from 'vue'
import { stepBack } from '@/core/backBySteps'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { isSendingFrom } from '@/core/sending/sending'
import '@/services'
import '@/modules/find_care/schedulingService'
import '@/modules/my_doctors/appointments/appointmentsService'
import '@/modules/my_doctors/doctorsService'
import '@/shared/commonUtils/later'
import '../../covidVaccineUtils'
import { covidVaccineScheduleModalCtrl } from './covidVaccineScheduleModalCtrl'

const { accountsService, appointmentsService, commonUtils, covidVaccineUtils, doctorsService, modalService, profileService, schedulingService } = Orvia.services

/**
 * The scope of the dialog opened last. Stopping it stands for closing the dialog.
 */
let dialog: EffectScope
/** Opens the dialog at the choice of a time for the second dose. */
async function choosing(isOn = true) {
  // Gives two free times on one day, 13:00 and 14:00 in UTC, as 9 and 10 are raised by 4.
  vi.spyOn(doctorsService, 'getAppointmentProviderSlots').mockResolvedValue([9, 10].map((hour) => ({ date: '2021-03-30', time: `${hour + 4}:00:00` })))
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({
    user: { first_name: 'Uma', last_name: 'Reed' }, address_line_1: '1 Elm Street', city: 'Baltimore', state: 'MD', zipcode: '21201',
  })
  // The email isn't part of the profile. Without it the controller would take the member's details
  // for incomplete.
  Orvia.services.appStorage.set('user_info', { email: 'uma@sample.test' })
  vi.spyOn(covidVaccineUtils, 'isCovidVaccineEnabled').mockResolvedValue(isOn)
  // A patient record without doses, so the look before the booking finds nothing booked earlier.
  vi.spyOn(schedulingService, 'getUserEmpi').mockResolvedValue({ mrn: '1', local_ids: [] })
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(appointmentsService, 'getMenuOptions').mockResolvedValue({ mapping: {} })
  dialog = effectScope()
  // `result` is resolved and doesn't reject, so the part of the controller that follows a
  // dismissal stays out of these tests.
  const vm = dialog.run(() => covidVaccineScheduleModalCtrl(Orvia.services, {
    extraData: { practiceLocation: { name: 'Lakeview' }, isBookingVaccineDose2: true, secondDoseApptReason: 'C2V' },
    modalInstance: { close() {}, dismiss() {}, result: Promise.resolve() },
  }))!
  await flushPromises()
  return vm
}

test('a vaccination is told for the time that was sent, whatever is chosen while it is booked', async () => {
  let answer!: (booked: { id: number }) => void
  const book = vi.spyOn(schedulingService, 'bookVelmontAppointment').mockReturnValue(new Promise((done) => { answer = done as never }))
  const register = vi.spyOn(schedulingService, 'registerAppointmentMember').mockResolvedValue([])
  const open = vi.spyOn(modalService, 'open').mockReturnValue({} as never)

  const vm = await choosing()
  const [first, second] = vm.times.next!.data!
  vm.times.picked = first
  void vm.book()
  await flushPromises()
  vm.times.picked = second
  // A second call while the first is still sending. It must not book the other time, which the
  // count of `book` calls confirms at the end.
  void vm.book()
  let list!: (options: { mapping: object }) => void
  // Replaced only now, since opening the dialog may go through with the earlier stub. Holding the
  // lists back shows the state between the booking and the form.
  vi.spyOn(appointmentsService, 'getMenuOptions').mockReturnValue(new Promise((done) => { list = done as never }))
  answer({ id: 7 })
  await flushPromises()
  // The appointment is booked, but the form can't show without its lists, so step 2 stays and asks
  // to hold.
  expect([vm.step, vm.isHolding]).toEqual([2, true])
  list({ mapping: {} })
  await flushPromises()
  // The time is the one that was sent at 13:00, not the 14:00 picked afterwards.
  expect([vm.step, vm.booked?.time.UTCSlot]).toEqual([3, '2021-03-30T13:00:00'])

  // Only the first try to save the details fails; the next one gets through. The appointment
  // itself must not be booked again for it.
  register.mockRejectedValueOnce(new ApiError(503, { status: 503, data: {}, config: { url: '', method: 'POST', params: {} } }))
  await vm.confirm()
  expect(vm.mayGiveUp, 'nobody is kept here by an overload').toBe(true)
  await vm.confirm()
  expect(book).toHaveBeenCalledOnce()
  expect(register.mock.calls[0]![0]).toMatchObject({ appointment_id: 7, payload: { race: undefined } })
  expect(open.mock.calls[0]![0].resolve).toMatchObject({ appointment: { slot: '2021-03-30T13:00:00' } })
})

// The same status 403 has two meanings: from the look for the patient it counts as an overload,
// and from the booking itself it means that no place is left.
test.each([['getUserEmpi', false], ['bookVelmontAppointment', true]] as const)('a refused %s means that all is booked: %s', async (call, isFull) => {
  const vm = await choosing()
  vi.spyOn(schedulingService, call).mockRejectedValue(new ApiError(403, { status: 403, data: {}, config: { url: '', method: 'POST', params: {} } }))
  const tell = vi.spyOn(commonUtils, 'genericInfoModal').mockReturnValue({} as never)
  const tellOverload = vi.spyOn(commonUtils, 'openIDXoverCapacityModal').mockReturnValue({} as never)
  // Spying again on a method keeps the calls of earlier tests, so both counts start anew here.
  tell.mockClear()
  tellOverload.mockClear()
  vm.times.picked = vm.times.next!.data![0]
  await vm.book()
  expect([tell.mock.calls.length, tellOverload.mock.calls.length]).toEqual(isFull ? [1, 0] : [0, 1])
})

test('no second dose is offered while the client has switched booking off', async () => {
  const tellOverload = vi.spyOn(commonUtils, 'openIDXoverCapacityModal').mockReset().mockReturnValue({} as never)
  const vm = await choosing(false)
  // The dialog gives up before it loads times, which is why `next` is still undefined.
  expect([vm.times.next, tellOverload.mock.calls.length]).toEqual([undefined, 1])
})

test('whoever cancels before the client\'s switch is known books nothing', async () => {
  const book = vi.spyOn(schedulingService, 'bookVelmontAppointment').mockReset()
  const vm = await choosing()
  let answer!: (isOn: boolean) => void
  // Set after `choosing`, because opening the dialog needs an answer from the same switch.
  vi.spyOn(covidVaccineUtils, 'isCovidVaccineEnabled').mockReturnValue(new Promise((done) => { answer = done }))
  vm.times.picked = vm.times.next!.data![0]
  void vm.book()
  // Until the switch is known nothing is being sent, so closing the dialog can't lose a booking.
  expect(isSendingFrom(dialog)).toBe(false)
  dialog.stop()
  // The answer is yes, but it comes after the dialog has closed and must have no effect.
  answer(true)
  await flushPromises()
  expect(book).not.toHaveBeenCalled()
})

test('an appointment from before is not taken for the new one when the question for it got lost', async () => {
  const vm = await choosing()
  // The look before the booking fails, so no booking was sent. The next look finds dose 3, which
  // therefore must be an earlier appointment: it is told as such and isn't stored in `booked`.
  vi.spyOn(schedulingService, 'getUserEmpi')
    .mockRejectedValueOnce(new ApiError(504, { status: 504, data: {}, config: { url: '', method: 'POST', params: {} } }))
    .mockResolvedValue({ dose_two: { id: 3 } } as never)
  const tell = vi.spyOn(commonUtils, 'genericInfoModal').mockReset().mockReturnValue({} as never)
  vm.times.picked = vm.times.next!.data![0]
  await vm.book()
  expect([vm.booked, tell.mock.calls.length]).toEqual([undefined, 1])
})

test('a booking whose answer got lost is none while the platform knows of no second dose', async () => {
  const vm = await choosing()
  // After the lost answer the platform still lists no second dose, so the try counts as failed and
  // the member can send again. The past first dose must not be mistaken for the booking.
  vi.spyOn(schedulingService, 'getUserEmpi').mockResolvedValue({ dose_one: { id: 2, is_past: true }, dose_two: null })
  const book = vi.spyOn(schedulingService, 'bookVelmontAppointment').mockReset()
    .mockRejectedValueOnce(new ApiError(504, { status: 504, data: {}, config: { url: '', method: 'POST', params: {} } })).mockResolvedValue({ id: 7 } as never)
  vm.times.picked = vm.times.next!.data![0]
  await vm.book()
  expect(vm.booked).toBeUndefined()
  await vm.book()
  expect([vm.booked?.id, book.mock.calls.length]).toEqual([7, 2])
})

test('"Back" leads from the times to the questions, and never away from a booking', async () => {
  // Called for its stubs only. The dialog under test is opened below for a first dose, as a second
  // one has no questions to go back to.
  await choosing()
  const modalInstance = { close() {}, dismiss() {}, result: Promise.resolve() }
  vi.spyOn(schedulingService, 'getAppointmentProtocol').mockResolvedValue({})
  vi.spyOn(covidVaccineUtils, 'isCovidVaccineEnabled').mockResolvedValue(true)
  const vm = effectScope().run(() => covidVaccineScheduleModalCtrl(Orvia.services, {
    extraData: { practiceLocation: { name: 'Lakeview' } }, modalInstance,
  }))!
  const timesAgain = async () => {
    await vm.goOn()
    await flushPromises()
    return vm.times.picked
  }
  await timesAgain()
  vm.times.picked = vm.times.next!.data![0]
  // The entries are evaluated from left to right: the step back reaches step 1, then the times
  // load again without the earlier pick, which leads to step 2.
  expect([stepBack(modalInstance), vm.step, await timesAgain(), vm.step]).toEqual([true, 1, undefined, 2])
  // With an appointment stored, the step back is refused and the step stays as it was.
  vm.booked = { id: 7, time: vm.times.next!.data![0]! }
  expect([stepBack(modalInstance), vm.step]).toEqual([false, 2])
})
