import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/shared/commonUtils/later'
import '@/modules/find_care/schedulingService'
import '@/modules/my_doctors/doctorsService'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import { isSendingFrom } from '@/core/sending/sending'
import moment from '@/core/texts/moment'
import { closedDays, readSlots } from '@/shared/book_appointment/slots'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'
import { AppointmentDetailsOptionsModalCtrl } from '../modals/AppointmentDetailsOptionsModalCtrl'
import { appointmentAttendanceConfirmationModalCtrl } from '../modals/appointmentAttendanceConfirmationModalCtrl'
import { CancelAppointmentConfirmationModalCtrl } from '../modals/cancel_appointment/CancelAppointmentConfirmationModalCtrl'
import { EditAppointmentModalCtrl } from '../modals/EditAppointmentModalCtrl'
import './appointmentsService'
import { arrivals, bookingLocations, findBooked, loadReschedule, openReschedule, tellPractice } from './changeAppointment'
import { AppointmentsDetailsCtrl } from './details/AppointmentsDetailsCtrl'
import { AddToCalendarCtrl } from './details/add_to_calendar/AddToCalendarCtrl'
import { calendarFile } from './details/add_to_calendar/calendarFile'
import AppointmentCard from './list/appointment_card.vue'
import { AppointmentsListCtrl } from './list/AppointmentsListCtrl'
import { rescheduling } from './reschedule'
import { isConfirmed, mayCheckIn, reasonOf, whenOf } from './shownAppointment'

const MINUTE = 60_000
const now = Date.parse('2027-01-05T14:00:00Z')
const record = (more: Partial<AppointmentRecord> = {}): AppointmentRecord => ({ id: 1, slot: '2027-01-05T14:30:00Z', ...more })

test.each([
  ['20 minutes ahead', -20, false], ['15 minutes ahead', -15, true], ['a minute ahead', -1, true], ['at its time', 0, false],
  ['40 days ahead', -40 * 24 * 60, false],
])('urgent care takes members in shortly before their time: %s', (_, minutes, isOpen) => {
  const appointment = record({ appointment_type: 'Urgent Care' })
  expect(mayCheckIn(appointment, Date.parse(appointment.slot) + minutes * MINUTE)).toBe(isOpen)
  expect(mayCheckIn({ ...appointment, appointment_status: 'arrived' }, Date.parse(appointment.slot) + minutes * MINUTE)).toBe(false)
})

test('what the practice has moved or somebody has canceled is no longer ahead', () => {
  expect(isConfirmed(record(), now)).toBe(true)
  expect(isConfirmed(record({ is_cancelled: true }), now)).toBe(false)
  expect(isConfirmed(record({ appt_status: { status: 'Bumped (schedule changed by practice)' } }), now)).toBe(false)
})

test.each([
  ['that the practice has moved', { appt_status: { status: 'Bumped (schedule changed by practice)' } }, 'Bumped', true],
  ['that stands', { appt_status: { status: 'Confirmed' } }, 'Confirmed', false],
  ['that is canceled without a word from the practice', { is_cancelled: true }, 'Canceled', true],
  ['that is canceled, of which the practice doesn’t know yet', { is_cancelled: true, appt_status: { status: 'Confirmed' } }, 'Canceled', true],
  ['that is canceled by its status alone', { appointment_status: 'canceled', appt_status: { status: 'Booked' } }, 'Canceled', true],
  ['that is canceled', { is_cancelled: true }, 'Reschedule or cancel', false],
  ['that is canceled before it was confirmed', { is_cancelled: true, ask_for_attendance_confirmation: true }, 'Confirm your attendance', false],
  ['that the practice has moved before it was confirmed', {
    ask_for_attendance_confirmation: true, appt_status: { status: 'Bumped (schedule changed by practice)' },
  }, 'Confirm your attendance', false],
  ['for a vaccination that the practice has moved', {
    appointment_type: 'COVID-19', vaccine_cancellation_allowed: true, appt_status: { status: 'Bumped (schedule changed by practice)' },
  }, 'Cancel appointment', true],
])('among the visits to come, one %s', (_, appointment, status, isTold) => {
  const card = mount(AppointmentCard, {
    props: { appointment: record(appointment), vm: { isPast: false, mayChange: true, now } as AppointmentsListCtrl },
    global: { mocks: { $t: String }, stubs: { avatar: true } },
  })
  expect(card.text().includes(status)).toBe(isTold)
})

test.each([['pending', true], ['arrived', false]])('urgent care that is %s can be moved from the list: %s', (appointment_status, isOpen) => {
  const card = mount(AppointmentCard, {
    props: { appointment: record({ appointment_type: 'Urgent Care', appointment_status }), vm: { isPast: false, mayChange: true, now } as AppointmentsListCtrl },
    global: { mocks: { $t: String }, stubs: { avatar: true } },
  })
  expect(card.text().includes('Reschedule or cancel')).toBe(isOpen)
})

test('an appointment is told on the clocks of the clinics, with its patient', () => {
  expect(whenOf({ slot: '2027-07-06T13:00:00Z' })).toEqual({ date: 'Tuesday Jul 06, 2027', time: '@ 9 a.m.', zone: 'EDT' })
  expect(whenOf({ slot: undefined! })).toEqual({ date: '', time: '', zone: '' })
  expect(reasonOf(record({ appointment_for_self: false, member: 'Ben Fenwick' }))).toBe('Visit (for Ben Fenwick)')
})

test('an evening time belongs to its own day, each time comes once, and only days without any are closed', () => {
  const times = readSlots([
    { date: '2027-01-06', time: '00:30:00', physician: 21 }, { date: '2027-01-06', time: '00:30:00', physician: 24 },
    { appointment_date: '2027-01-08T00:00:00Z', appointment_time: '14:05:00' },
  ])
  expect(times.map(({ display_time, slot, UTCSlot }) => [slot.format('MM-DD'), display_time, UTCSlot])).toEqual([
    ['01-05', '7:30 p.m.', '2027-01-06T00:30:00'], ['01-08', '9:05 a.m.', '2027-01-08T14:05:00'],
  ])
  expect(closedDays('2027-01-04', times)).toEqual(['2027-01-04', '2027-01-06', '2027-01-07'])
})

test('places that take bookings come alone, else all but the duplicates', () => {
  const at = (practice_location_id: number, can_book_appointment: boolean, is_duplicate = false) =>
    ({ practice_location_id, can_book_appointment, address: { is_duplicate } })
  const ids = (...practice_locations: ReturnType<typeof at>[]) =>
    bookingLocations({ practice_locations }).map(({ closest, id }) => [id, closest])
  expect(ids(at(1, false), at(2, true), at(3, true))).toEqual([[2, true], [3, false]])
  expect(ids(at(1, false, true), at(2, false))).toEqual([[2, true]])
})

test('a calendar file keeps its marks apart and its lines short', () => {
  const start = moment.utc('2027-01-05T14:00:00Z')
  const text = calendarFile({
    title: `Appointment with Dr. Ortiz, MD; ${'ñ'.repeat(60)}`, start: start.toDate(), end: start.clone().add(1, 'hour').toDate(),
  })
  expect(text).toContain('DTSTART:20270105T140000Z\r\nDTEND:20270105T150000Z')
  expect(text).toContain('Dr. Ortiz\\, MD\\;')
  expect(Math.max(...text.split('\r\n').map((line) => new TextEncoder().encode(line).length))).toBeLessThanOrEqual(75)
})

test('a booking whose answer was lost is found by its time, patient and place, on whatever page', async () => {
  const pages = [
    [null!, record({ id: 1 }), ...[{ is_cancelled: true }, { appointment_status: 'canceled' }].map((gone) => record({ id: 2, slot: '2027-02-01T14:00:00Z', ...gone }))],
    [record({ id: 3, slot: '2027-02-01T14:00:00Z', visitor_data: { first_name: 'Ben' } }), record({ id: 4, slot: '2027-02-01T14:00:00Z', visitor_data: { first_name: 'Ada' } })],
  ]
  vi.spyOn(Orvia.services.appointmentsService, 'getPaginatedAppointmentsList')
    .mockImplementation(async ({ page }) => ({ results: pages[page! - 1]!, next: page! < pages.length }))
  expect((await findBooked('2027-02-01T14:00:00', { first_name: 'Ada' }))?.id).toBe(4)
  expect(await findBooked('2027-02-01T14:00:00', { first_name: 'Cora' })).toBeUndefined()
  expect(await findBooked('2027-02-01T14:00:00', { first_name: 'Ada' }, undefined, 'BHM45')).toBeUndefined()
  pages[1]![1]!.visit_reason_code = 45 as never
  expect((await findBooked('2027-02-01T14:00:00', { first_name: 'Ada' }, undefined, '45'))?.id).toBe(4)
  // Two patients with one first name, and two whose visits have only a `member`.
  pages[1] = [
    ['Ada', '1950-05-14'], ['Ada', '2015-03-02'], ['', '', 'Ben Coralis'], ['', '', 'Cora Fenwick'],
  ].map(([first_name, dob, member], at) => record({ id: 5 + at, slot: '2027-02-01T14:00:00Z', member, visitor_data: first_name ? { first_name, dob } : null }))
  expect((await findBooked('2027-02-01T14:00:00', { first_name: 'Ada', dob: '2015-03-02' }))?.id).toBe(6)
  expect((await findBooked('2027-02-01T14:00:00', { first_name: 'Cora', dob: '2015-03-02' }))?.id).toBe(8)
  // Some platforms write names in capitals.
  const patient = { first_name: 'Ada', last_name: 'Fenwick' }
  for (const known of [{ visitor_data: { first_name: 'ADA', last_name: 'FENWICK' } }, { member: 'ADA FENWICK' }]) {
    pages[1] = [record({ id: 9, slot: '2027-02-01T14:00:00Z', ...known })]
    expect((await findBooked('2027-02-01T14:00:00', patient))?.id).toBe(9)
  }
  // For members without any appointment, `results` is null. They can book.
  vi.spyOn(Orvia.services.appointmentsService, 'getPaginatedAppointmentsList').mockResolvedValue({ results: null, next: null })
  expect(await findBooked('2027-02-01T14:00:00', { first_name: 'Ada' })).toBeUndefined()
})

test.each([
  ['passes', [2, 3, 4, 5]], ['passes, and with it the last page,', [2, 3, 4]], ['is booked elsewhere', [0, 1, 2, 3, 4]],
])('when a visit %s while the first page shows, every other one still shows once', async (_, then) => {
  router.globals.current = { data: { mode: OV_CONSTANTS.APPOINTMENTS_MODE.UPCOMING } }
  vi.spyOn(Orvia.services.appointmentsService, 'getAppointmentFilterChoices').mockResolvedValue({})
  let visits = [1, 2, 3, 4, 5]
  vi.spyOn(Orvia.services.appointmentsService, 'getPaginatedAppointmentsList').mockImplementation(async ({ page }) => ({
    results: visits.slice((page! - 1) * 2, page! * 2).map((id) => record({ id })), next: visits.length > page! * 2,
  }))
  const { scope, vm } = runController(AppointmentsListCtrl, { params: {} })
  const { list } = vm as AppointmentsListCtrl
  await vi.waitFor(() => expect(list.rows).toHaveLength(2))
  visits = then
  while (!list.isComplete) await list.more()
  expect(list.rows.map(({ id }) => id).sort()).toEqual([...new Set([1, ...then])].sort())
  scope.stop()
})

test('what was canceled in another window is shown so, and not moved', () => {
  const open = vi.spyOn(Orvia.services.modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)
  const updatePageCallback = vi.fn()
  for (const is_cancelled of [true, false]) openReschedule({ appointmentInfo: record({ is_cancelled }), practiceLocations: [], updatePageCallback })
  expect(open.mock.calls.map(([{ controller }]) => controller === 'EditAppointmentConfirmationModalCtrl')).toEqual([false, true])
  expect(updatePageCallback).toHaveBeenCalledOnce()
})

test('what was moved in another window doesn\'t count as canceled', async () => {
  const { appointmentsService, commonUtils } = Orvia.services
  vi.spyOn(appointmentsService, 'getAppointmentCancelReasons').mockResolvedValue([])
  vi.spyOn(appointmentsService, 'getAppointmentDetails').mockResolvedValue(record({ is_cancelled: true }))
  const cancel = vi.spyOn(appointmentsService, 'cancelAppointment')
  const tell = vi.spyOn(commonUtils, 'genericInfoModal').mockReturnValue({} as never)
  const vm = effectScope().run(() => CancelAppointmentConfirmationModalCtrl(Orvia.services, {
    options: { appointmentId: 1 }, mixPanelParentEvent: '', modalInstance: { close() {}, dismiss() {}, result: Promise.resolve() },
  }))!
  vm.reason = { id: 1 } as never
  await vm.cancel()
  expect(cancel).not.toHaveBeenCalled()
  expect(tell).toHaveBeenCalledOnce()
})

test('what members have changed in a dialog shows though the page was loaded anew behind it', async () => {
  const { appointmentsService, modalService } = Orvia.services
  vi.spyOn(appointmentsService, 'getRegistrationData').mockResolvedValue({ registration_data: {} })
  vi.spyOn(appointmentsService, 'getAppointmentDetails').mockImplementation(async () => record())
  vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve('My sleep') } as never)
  const vm = effectScope().run(() => AppointmentsDetailsCtrl(Orvia.services, { params: { appointmentId: 1 } }))!
  await vm.appointment.load()
  const before = vm.appointment.data!
  await vm.appointment.load()
  vm.editContext(before)
  await flushPromises()
  expect(vm.appointment.data?.appointment_context).toBe('My sleep')
})

test('nobody is told that they are expected at what was canceled in another window', async () => {
  const { appointmentsService, commonUtils } = Orvia.services
  vi.spyOn(appointmentsService, 'getAppointmentDetails').mockResolvedValue(record({ is_cancelled: true }))
  const update = vi.spyOn(appointmentsService, 'updateAppointment')
  const tell = vi.spyOn(commonUtils, 'genericInfoModal').mockReturnValue({} as never)
  const thank = vi.spyOn(Orvia.rootScope.notification, 'next')
  tell.mockClear()
  const appointment = { ...record(), cancel() {}, move: vi.fn() }
  // The second appointment has no callbacks, like appointments from views of outside packages.
  for (const asked of [appointment, record()]) {
    await effectScope().run(() => appointmentAttendanceConfirmationModalCtrl(
      Orvia.services, { appointment: asked, mixPanelParentEvent: '', modalInstance: { close() {} } as never }))!.confirm()
  }
  await effectScope().run(arrivals)!.arrive(appointment)
  expect([update, thank, tell, appointment.move].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 3, 1])
})

test.each([
  ['stands', {}, 1], ['stands, with its time written in another way', { slot: '2027-01-05T09:30:00-05:00' }, 1],
  ['has another time', { slot: '2027-01-05T15:30:00Z' }, 0], ['is being moved', { appt_status: { status: 'Bumped (schedule changed by practice)' } }, 0],
  ['is canceled by its status alone', { appointment_status: 'canceled' }, 0],
])('a visit that meanwhile %s is confirmed only at the time that the member has read', async (_, newest, calls) => {
  vi.spyOn(Orvia.services.appointmentsService, 'getAppointmentDetails').mockResolvedValue(record(newest))
  const update = vi.spyOn(Orvia.services.appointmentsService, 'updateAppointment').mockReset().mockResolvedValue({})
  expect(await tellPractice(1, { will_attend_appointment: true }, record().slot)).toEqual({ isGone: !calls })
  expect(update).toHaveBeenCalledTimes(calls)
})

test.each([
  ['2027-01-06T03:00:00Z', 'for today.'], ['2027-01-06T14:00:00Z', 'for tomorrow.'], ['2027-01-14T14:00:00Z', 'for Thursday, January 14.'],
])('who comes at %s is thanked %s', async (slot, name) => {
  vi.useFakeTimers({ now, toFake: ['Date'] })
  const { appointmentsService } = Orvia.services
  vi.spyOn(appointmentsService, 'getAppointmentDetails').mockResolvedValue(record({ slot }))
  vi.spyOn(appointmentsService, 'updateAppointment').mockResolvedValue({} as never)
  const thank = vi.spyOn(Orvia.rootScope.notification, 'next')
  await effectScope().run(() => appointmentAttendanceConfirmationModalCtrl(Orvia.services, {
    appointment: { ...record({ slot }), cancel() {}, move() {} }, mixPanelParentEvent: '', modalInstance: { close() {} } as never,
  }))!.confirm()
  expect(thank).toHaveBeenLastCalledWith(expect.objectContaining({ name }))
  vi.useRealTimers()
  thank.mockRestore()
})

test('another time that loads slowly doesn\'t open over what members have turned to meanwhile', async () => {
  const { appointmentsService, modalService } = Orvia.services
  const appointment = record()
  vi.spyOn(appointmentsService, 'getRegistrationData').mockResolvedValue({} as never)
  vi.spyOn(appointmentsService, 'getAppointmentDetails').mockImplementation(async () => record())
  const open = vi.spyOn(modalService, 'open').mockReturnValue({ result: Promise.resolve() } as never)
  const vm = effectScope().run(() => AppointmentsDetailsCtrl(Orvia.services, { params: { appointmentId: 1 } }))!
  const openedBy = async (meanwhile: () => void) => {
    open.mockClear()
    const asked = vm.reschedule(appointment)
    meanwhile()
    await asked
    return open.mock.calls.length
  }
  expect(await openedBy(() => {})).toBe(1)
  expect(await openedBy(() => modalService.stack.push({} as never))).toBe(0)
  modalService.stack.pop()
  expect(await openedBy(() => { appointment.is_cancelled = true })).toBe(0)
})

test.each([AppointmentDetailsOptionsModalCtrl, appointmentAttendanceConfirmationModalCtrl])(
  'a provider who is gone doesn\'t make the appointment look gone: %o', async (dialog) => {
    const appointment = { ...record({ physician: { id: 21 } }), cancel() {}, move() {} }
    vi.spyOn(Orvia.services.appointmentsService, 'getAppointmentDetails').mockResolvedValue(appointment)
    vi.spyOn(Orvia.services.doctorsService, 'doctorProfile').mockRejectedValue({ status: 404 })
    const vm = effectScope().run(() => dialog(Orvia.services, { appointment, mixPanelParentEvent: '', modalInstance: {} as never }))!
    await vm.reschedule()
    expect(vm.rescheduling.failure).toBe('Sorry, an error occurred while loading data.')
  },
)

test('a moved appointment keeps its insurances, if it has any', async () => {
  const put = vi.fn()
  vi.spyOn(Orvia.services.Divurodarez, 'one').mockReturnValue({ put } as never)
  const [time] = readSlots([{ date: '2027-01-06', time: '14:00:00' }])
  for (const insurances of [[{ id: 7, insurance_payor: 'Orvia' }, null!, { id: 3, insurance_payor: 'Linden' }], null, undefined]) {
    await Orvia.services.appointmentsService.rescheduleAppointment(record({ insurances: insurances! }), time!)
  }
  expect(put.mock.calls.map(([{ insurances }]) => insurances)).toEqual([[7, 3], [], []])
})

test('urgent care learns a new telephone number by the name that it has there', async () => {
  vi.spyOn(Orvia.services.accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(Orvia.services.schedulingService, 'registerAppointmentMember').mockResolvedValue([])
  const move = vi.spyOn(Orvia.services.appointmentsService, 'rescheduleAppointment').mockResolvedValue({ new_appointment_id: 9 })
  vi.spyOn(Orvia.services.modalService, 'open').mockReturnValue({} as never)
  const vm = effectScope().run(() => EditAppointmentModalCtrl(Orvia.services, {
    modalInstance: { close() {}, dismiss() {}, result: Promise.resolve() },
    move: { practiceLocations: [], time: readSlots([{ date: '2027-01-06', time: '14:00:00' }])[0]!, appointmentInfo: record({ visitor_data: { phone: '2055550100' } }) },
  }))!
  vm.patient.phone_number = '+12055550199'
  await vm.updateInformation()
  expect(move.mock.calls[0]![0].visitor_data).toMatchObject({ phone: '2055550199', phone_number: '2055550199' })
})

test('an appointment that was canceled while another time was chosen isn\'t booked once more', async () => {
  const { appointmentsService, commonUtils, modalService } = Orvia.services
  vi.spyOn(appointmentsService, 'getAppointmentDetails').mockResolvedValue(record({ is_cancelled: true }))
  const move = vi.spyOn(appointmentsService, 'rescheduleAppointment').mockReset()
  const tell = vi.spyOn(commonUtils, 'genericInfoModal').mockReset().mockReturnValue({} as never)
  const open = vi.spyOn(modalService, 'open').mockReset()
  const updatePageCallback = vi.fn()
  const time = readSlots([{ date: '2027-01-06', time: '14:00:00' }])[0]!
  await effectScope().run(() => rescheduling(
    { practiceLocations: [], time, appointmentInfo: record(), updatePageCallback }, { close() {} } as never))!.move()
  expect([move, open, tell, updatePageCallback].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 1, 1])
})

test('a moved spot at urgent care keeps the number that is known there', async () => {
  const spot = record({
    appointment_type: 'Urgent Care', practice_location: { id: 38 }, visitor_data: { phone: '2055550100', phone_number: '' },
  })
  vi.spyOn(Orvia.services.appointmentsService, 'getAppointmentDetails').mockResolvedValue(spot)
  const { appointmentInfo } = await loadReschedule(spot, '')
  expect(appointmentInfo.visitor_data).toMatchObject({ phone_number: '2055550100' })
})

test('a phone, which saves no files, puts the event into its own calendar', async () => {
  const createEventInteractively = vi.fn().mockResolvedValue(undefined)
  const services = { ...Orvia.services, deviceService: { isMobileApp: true, ready: Promise.resolve({ calendar: { createEventInteractively } }) } }
  const vm = AddToCalendarCtrl(services as never, { appointmentInfo: record(), modalInstance: {} as never })
  await vm.add({ id: 3, display_text: 'Apple Calendar', open_external_url: false } as never)
  expect(createEventInteractively).toHaveBeenCalledWith(expect.objectContaining({ start: new Date('2027-01-05T14:30:00Z') }))
})

test.each([1, 2])('another calendar tells that it is dose %i', async (dose) => {
  const createEventInteractively = vi.fn().mockResolvedValue(undefined)
  const services = { ...Orvia.services, deviceService: { isMobileApp: true, ready: Promise.resolve({ calendar: { createEventInteractively } }) } }
  const appointmentInfo = record({ appointment_type: 'COVID-19', visit_reason_text: `Covid-19 Vaccine Dose ${dose}` })
  await AddToCalendarCtrl(services as never, { appointmentInfo, modalInstance: {} as never }).addToDevice()
  expect(createEventInteractively).toHaveBeenCalledWith(expect.objectContaining({ title: expect.stringContaining(`Dose ${dose} `) }))
})

test('the dialog may be closed while an outside calendar is on its way, which then opens no more', async () => {
  const view = { close: vi.fn(), location: { replace: vi.fn() } }
  vi.spyOn(window, 'open').mockReturnValue(view as never)
  let arrive = (_: { url: string }) => {}
  const calendarService = { getExternalCalendarUrl: () => new Promise((done) => { arrive = done }) }
  const services = { ...Orvia.services, browserSupportService: { isMac: () => false }, deviceService: {}, calendarService }
  let dismiss = () => {}
  const modalInstance = { result: new Promise<void>((_, reject) => { dismiss = reject }), close() {}, dismiss() {} }
  const dialog = effectScope()
  const vm = dialog.run(() => AddToCalendarCtrl(services as never, { appointmentInfo: record(), modalInstance }))!
  void vm.add({ id: 'google', display_text: 'Google Calendar', open_external_url: true })
  expect(isSendingFrom(dialog)).toBe(false)
  dialog.stop()
  dismiss()
  await flushPromises()
  arrive({ url: 'https://calendar.test' })
  await flushPromises()
  expect([view.close.mock.calls.length, view.location.replace.mock.calls.length]).toEqual([1, 0])
})

test('calendars show though the settings that name them come after the dialog', () => {
  const services = { ...Orvia.services, browserSupportService: { isMac: () => false }, deviceService: {} }
  const vm = AddToCalendarCtrl(services as never, { appointmentInfo: record(), modalInstance: {} as never })
  expect(vm.services).toEqual([])
  Orvia.rootScope.allowedExternalCalendarServices = [{ id: 'google', display_text: 'Google Calendar', open_external_url: true }]
  expect(vm.services).toHaveLength(1)
})
