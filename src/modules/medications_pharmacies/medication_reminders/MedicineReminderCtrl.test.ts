/*
 * Runs the reminder controller against spied service methods and checks what its doses show after
 * loads, status changes and returns to the page. Most tests keep a dose as the platform has it in
 * `kept`, apart from the copies on the screen, so the two can differ as they do when another
 * device or a lost answer is involved. `open` starts a controller, and `flushPromises` lets its
 * first load finish before doses are read.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { EffectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import moment from '@/core/texts/moment'
import '@/shared/commonUtils/later'
import '../medicPharmaciesService'
import { DoseStatus } from '../medicineRecords'
import { MedicineReminderCtrl } from './MedicineReminderCtrl'
import { timesFor } from './reminderForm'

vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))

let page: EffectScope
/**
 * The effect scope owns what the controller registers, so that `page.stop()` can end it after each
 * test. A second call within one test would replace `page` and leave the first scope running.
 */
function open() {
  page = effectScope()
  return page.run(() => MedicineReminderCtrl(Orvia.services))!
}
afterEach(() => {
  page.stop()
  vi.useRealTimers()
})

// The rows put null at each depth: no events, a day without times, and a time that holds a null
// dose and one without allowed statuses. The null dose is dropped, and `allowed_status` becomes an
// empty list.
test.each([
  [null, []], [{ '2026-12-24': null }, []],
  [{ '2026-12-24': { '19:00:00': [null, { event_id: 62, allowed_status: null }] } }, [[{ event_id: 62, allowed_status: [] }]]],
])('the day opens though the platform sends %j', async (events, doses) => {
  vi.spyOn(Orvia.services.medicPharmaciesService, 'getMedicineRemindersList').mockResolvedValue({ events, is_reminder_setup: true } as never)
  const vm = open()
  await flushPromises()
  expect(vm.reminders.data?.groups.map(({ value }) => value)).toEqual(doses)
})

test('a dose that was taken shows as taken, though its day was opened again before the answer', async () => {
  const { medicPharmaciesService } = Orvia.services
  const kept = { event_id: 62, event_datetime: '2026-12-24T19:00:00', status: DoseStatus.NotYetTaken, allowed_status: [DoseStatus.Taken] }
  // Spreads `kept` into a new object for each answer; otherwise changing a dose on the screen
  // would change the platform's record as well.
  vi.spyOn(medicPharmaciesService, 'getMedicineRemindersList').mockImplementation(async () =>
    ({ events: { '2026-12-24': { '19:00:00': [{ ...kept }] } }, is_reminder_setup: true }) as never)
  // A promise runs its executor at once, so `answer` is assigned before the page opens. Calling it
  // changes the platform's record first, because the controller loads the day again once the
  // change is answered.
  let answer!: () => void
  const send = vi.spyOn(medicPharmaciesService, 'updateMedicineReminderStatus').mockReturnValue(new Promise((resolve) => {
    answer = () => {
      kept.status = DoseStatus.Taken
      resolve({ status: DoseStatus.Taken, allowed_status: [] })
    }
  }))
  const vm = open()
  // Looks the dose up anew at each call: `onDateChange` throws the loaded list away, and a dose
  // kept from before would no longer be the one on the screen.
  const dose = () => vm.reminders.data!.groups[0]!.value[0]!
  await flushPromises()

  void vm.changeStatusCallBack(dose(), DoseStatus.Taken, DoseStatus.NotYetTaken)
  vm.onDateChange(moment('2026-12-24'))
  await flushPromises()
  // The reloaded dose is a different object, but it has the same id and date, and by these the
  // controller still knows it as being saved.
  expect([vm.isChanging(dose()), dose().status]).toEqual([true, DoseStatus.NotYetTaken])
  // While the first change is being saved, a second one of the same dose is ignored.
  void vm.changeStatusCallBack(dose(), DoseStatus.Skip, DoseStatus.NotYetTaken)
  answer()
  await flushPromises()
  // One call proves that the `Skip` never went out. The saved dose isn't in the reloaded list, so
  // its answer triggers another load, which brings `Taken` from `kept`.
  expect([vm.isChanging(dose()), dose().status, send.mock.calls.length]).toEqual([false, DoseStatus.Taken, 1])
})

test.each([
  ['shows as taken when the platform has it so', DoseStatus.Taken],
  ['is no failure either when another day was opened meanwhile', DoseStatus.Taken, '2020-01-01'],
  ['is as it was and says so when the platform knows nothing of it', DoseStatus.NotYetTaken],
])('a dose whose answer got lost %s', async (_, status, otherDay?: string) => {
  const { medicPharmaciesService, throttle } = Orvia.services
  const kept = { event_id: 62, event_datetime: '2026-12-24T19:00:00', status: DoseStatus.NotYetTaken, allowed_status: [DoseStatus.Taken] }
  vi.spyOn(throttle, 'countFailedStatus').mockImplementation(() => {})
  let ownDay: string | undefined
  // The first day asked for becomes `ownDay`, and requests for other days get no doses. The look
  // after the lost answer therefore finds the dose just because it asks for the day on which the
  // change began, not for the day now open.
  vi.spyOn(medicPharmaciesService, 'getMedicineRemindersList').mockImplementation(async ({ from_datetime }) =>
    ({ events: from_datetime === (ownDay ??= from_datetime) ? { '2026-12-24': { '19:00:00': [{ ...kept }] } } : {}, is_reminder_setup: true }) as never)
  vi.spyOn(medicPharmaciesService, 'updateMedicineReminderStatus').mockImplementation(async () => {
    // The record changes before the error is thrown, as when the platform has saved the status but
    // its answer doesn't arrive. In the last row it stays `NotYetTaken`, so the look confirms
    // nothing and the error stands.
    kept.status = status
    if (otherDay) vm.onDateChange(moment(otherDay))
    throw new ApiError(-1, { status: -1, data: {}, config: { url: '', method: 'PUT', params: {} } })
  })
  const vm = open()
  await flushPromises()
  const dose = vm.reminders.data!.groups[0]!.value[0]!
  dose.status = DoseStatus.Taken
  await vm.changeStatusCallBack(dose, DoseStatus.Taken, DoseStatus.NotYetTaken)
  expect([dose.status, !!vm.failureOf(dose)]).toEqual([status, status === DoseStatus.NotYetTaken])
})

// Both rows find a status other than the old one when the controller looks before saving. `Taken`
// stops the change, so nothing is sent; `Missed` doesn't, so one change goes out.
test.each([
  ['that was marked as taken elsewhere isn\'t snoozed any more', DoseStatus.Taken, 0, DoseStatus.Taken],
  ['that is missed by now can still be snoozed', DoseStatus.Missed, 1, DoseStatus.Snooze],
])('a dose %s', async (_, newest, changes, shown) => {
  const { medicPharmaciesService } = Orvia.services
  const kept = { event_id: 62, event_datetime: '2026-12-24T19:00:00', status: DoseStatus.NotYetTaken }
  vi.spyOn(medicPharmaciesService, 'getMedicineRemindersList')
    .mockImplementation(async () => ({ events: { '2026-12-24': { '19:00:00': [{ ...kept }] } }, is_reminder_setup: true }) as never)
  // A method that is already spied on gives back the same spy, so calls from earlier tests have to
  // be cleared before they are counted.
  const send = vi.spyOn(medicPharmaciesService, 'updateMedicineReminderStatus').mockClear().mockResolvedValue({ status: DoseStatus.Snooze, allowed_status: [] })
  const vm = open()
  await flushPromises()
  const dose = vm.reminders.data!.groups[0]!.value[0]!
  // Changed only after the first load, so the screen still has the old status and the look before
  // saving is what discovers the new one.
  kept.status = newest
  dose.status = DoseStatus.Snooze
  await vm.changeStatusCallBack(dose, DoseStatus.Snooze, DoseStatus.NotYetTaken)
  expect([send.mock.calls.length, dose.status]).toEqual([changes, shown])
})

test('of two doses whose change fails both say so, and each is tried again by itself', async () => {
  const { medicPharmaciesService } = Orvia.services
  const doses = [61, 62].map((event_id) => ({ event_id, event_datetime: '2026-12-24T19:00:00', status: DoseStatus.NotYetTaken }))
  vi.spyOn(medicPharmaciesService, 'getMedicineRemindersList')
    .mockImplementation(async () => ({ events: { '2026-12-24': { '19:00:00': doses.map((dose) => ({ ...dose })) } }, is_reminder_setup: true }) as never)
  const send = vi.spyOn(medicPharmaciesService, 'updateMedicineReminderStatus').mockReset()
    .mockRejectedValue(new ApiError(500, { status: 500, data: {}, config: { url: '', method: 'PUT', params: {} } }))
  const vm = open()
  await flushPromises()
  const [first, second] = vm.reminders.data!.groups[0]!.value
  // Both changes start together, so each failure has to be kept by dose: with a single shared
  // failure, the later one would hide the other.
  await Promise.all([first!, second!].map((dose) => vm.changeStatusCallBack(dose, DoseStatus.Taken, DoseStatus.NotYetTaken)))
  const told = () => [first!, second!].map((dose) => String(vm.failureOf(dose)?.failure))
  expect(told()).toEqual([expect.stringContaining('error'), expect.stringContaining('error')])
  send.mockResolvedValue({ status: DoseStatus.Taken, allowed_status: [] })
  await vm.failureOf(first!)!.again()
  expect([send.mock.lastCall![0], first!.status, second!.status]).toEqual([61, DoseStatus.Taken, DoseStatus.NotYetTaken])
  // `again` removes the first dose's failure before it saves, so `String` is given undefined
  // there; the second dose keeps its message.
  expect(told()).toEqual(['undefined', expect.stringContaining('error')])
})

test('a dose whose change goes out once more after a failure shows as what it then is', async () => {
  const { medicPharmaciesService } = Orvia.services
  const kept = { event_id: 62, event_datetime: '2026-12-24T19:00:00', status: DoseStatus.NotYetTaken, allowed_status: [DoseStatus.Taken] }
  vi.spyOn(medicPharmaciesService, 'getMedicineRemindersList')
    .mockResolvedValue({ events: { '2026-12-24': { '19:00:00': [kept] } }, is_reminder_setup: true } as never)
  vi.spyOn(medicPharmaciesService, 'updateMedicineReminderStatus')
    .mockRejectedValueOnce(new ApiError(500, { status: 500, data: {}, config: { url: '', method: 'PUT', params: {} } }))
    .mockResolvedValue({ status: DoseStatus.Taken, allowed_status: [] })
  const vm = open()
  await flushPromises()
  const dose = vm.reminders.data!.groups[0]!.value[0]!
  // Stands in for the picker, which sets the status before it calls the controller.
  dose.status = DoseStatus.Taken
  await vm.changeStatusCallBack(dose, DoseStatus.Taken, DoseStatus.NotYetTaken)
  expect(dose.status).toBe(DoseStatus.NotYetTaken)
  // This repeats the send itself and not `changeStatusCallBack`, so no picker sets `Taken` again.
  // The handler of the answer has to write the status that the failure had put back.
  await vm.changing.again()
  expect(dose.status).toBe(DoseStatus.Taken)
})

test('whoever comes back to the page finds what another device has changed, and on the next day its doses', async () => {
  // Fakes `Date` alone: timers stay real, so awaiting promises works as usual while the test
  // chooses the day.
  vi.useFakeTimers({ now: new Date(2026, 11, 24, 20), toFake: ['Date'] })
  const { medicPharmaciesService } = Orvia.services
  const answer = (status: DoseStatus) =>
    ({ events: { '2026-12-24': { '19:00:00': [{ event_id: 62, event_datetime: '', status, allowed_status: [] }] } }, is_reminder_setup: true }) as never
  const ask = vi.spyOn(medicPharmaciesService, 'getMedicineRemindersList').mockResolvedValue(answer(DoseStatus.NotYetTaken))
  const reload = vi.spyOn(router.stateService, 'reload').mockResolvedValue({} as never)
  const vm = open()
  const dose = () => vm.reminders.data!.groups[0]!.value[0]!
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  await flushPromises()

  // A failed request on coming back is silent: the doses already shown stay as they are.
  ask.mockRejectedValueOnce(new Error('No answer.'))
  comeBack()
  await flushPromises()
  expect(dose().status).toBe(DoseStatus.NotYetTaken)
  ask.mockResolvedValueOnce(answer(DoseStatus.Taken))
  comeBack()
  await flushPromises()
  expect(dose().status).toBe(DoseStatus.Taken)

  // If the member changes a dose while the list is being requested, that answer is ignored.
  let answerLate!: (answer: never) => void
  ask.mockReturnValueOnce(new Promise((resolve) => { answerLate = resolve }))
  comeBack()
  vi.spyOn(medicPharmaciesService, 'updateMedicineReminderStatus').mockResolvedValue({ status: DoseStatus.Skip, allowed_status: [] })
  dose().status = DoseStatus.Skip
  await vm.changeStatusCallBack(dose(), DoseStatus.Skip, DoseStatus.Taken)
  // The request began before the change, and the change has raised `acts` since. The numbers
  // differ, so the late `Taken` doesn't replace `Skip`.
  answerLate(answer(DoseStatus.Taken))
  await flushPromises()
  expect([dose().status, reload.mock.calls.length]).toEqual([DoseStatus.Skip, 0])

  // Seven in the morning of the following day. The page was opened on today's doses, so coming
  // back now reloads the route instead of loading the old day again.
  vi.setSystemTime(new Date(2026, 11, 25, 7))
  comeBack()
  expect(reload).toHaveBeenCalledOnce()
})

test('on the day when clocks go forward, reminders show and offer the hour that is left out', async () => {
  // In New York the clock jumps from 02:00 to 03:00 on 14 March 2027, which is the faked today. A
  // time without a date is read on today's date, so 02:30 in local time would become 03:30.
  vi.stubEnv('TZ', 'America/New_York')
  vi.useFakeTimers({ now: new Date('2027-03-14T15:00:00Z'), toFake: ['Date'] })
  vi.spyOn(Orvia.services.medicPharmaciesService, 'getMedicineRemindersList').mockResolvedValue(
    { events: { '2027-03-13': { '02:30:00': [] } }, is_reminder_setup: true } as never)
  const vm = open()
  await flushPromises()
  expect(vm.reminders.data?.groups[0]?.key).toBe('02:30 am')
  // A day has 96 quarter hours. Read in local time, the four from 02:00 to 02:45 would get the
  // same texts as those from 03:00, leaving 92 different ones.
  expect(new Set(timesFor({ dayTime: [''] }, 0).map(({ text }) => text)).size).toBe(96)
  vi.unstubAllEnvs()
})
