/*
 * Runs the booking controller with a mocked request for free times and checks the day, times and
 * notice that result. Unless a test queues an answer for the next request, the mock offers two
 * times on 6 January 2027. The first test sets the date to 5 January 2027 and leaves it so, and
 * later tests count on that. Controllers are created in an effect scope, since there is no
 * component to own their watchers.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { useLanguage } from '@/core/texts/texts'
import '@/services'
import '@/modules/my_doctors/doctorsService'
import { dateErrors } from '../date_picker/dateOptions'
import { bookAppointmentCtrl } from './bookAppointmentCtrl'

/** The platform's answer when no time is free. */
const NONE = new ApiError(404, {
  status: 404, data: { data: OV_CONSTANTS.errorMessageCatalog.noAppointmentSlotAvailableError }, config: { url: '', method: 'GET', params: {} },
})
/** Nothing is free from the 7th on. */
const ask = vi.spyOn(Orvia.services.doctorsService, 'getAppointmentProviderSlots')
  .mockImplementation(async ({ start_date = '', visit_reason_code }) => {
    // ISO dates can be compared as text. Urgent care sends no `start_date`, and the empty default
    // is never later, so it gets both times.
    if (visit_reason_code === 'TRAVEL' || start_date > '2027-01-06') throw NONE
    return [{ date: '2027-01-06', time: '14:00:00' }, { date: '2027-01-06', time: '15:00:00' }]
  })
/**
 * The default next time falls on the mocked today, so the search begins on 5 January.
 */
const pick = (nextAvailableAppointment: string | null = '2027-01-05T15:00:00Z') => effectScope().run(() => bookAppointmentCtrl({
  provider: {}, nextAvailableAppointment, mixPanelParentEvent: '',
  reasons: { Physical: { 'In Person': { code: 'PHYS' } }, Travel: { 'In Person': { code: 'TRAVEL' } } },
}))!

test('whoever has once found a free time goes on choosing days, however many have none', async () => {
  vi.useFakeTimers({ now: new Date('2027-01-05T15:00:00Z'), toFake: ['Date'] })
  const vm = pick()
  vm.chooseReason('Physical')
  await flushPromises()
  // Nothing is free on the wanted 5th, so `day` leads on to the 6th.
  expect([vm.day, vm.ofDay.length]).toEqual(['2027-01-06', 2])
  for (const day of ['2027-01-07', '2027-01-08']) {
    vm.chooseDay(day)
    await flushPromises()
    // Both days are refused, but the first search left an entry in `closed` for this reason, and
    // that keeps the notice away.
    expect([vm.day, vm.ofDay.length, vm.notice]).toEqual([day, 0, undefined])
  }
  vm.chooseReason('Travel')
  await flushPromises()
  // Travel was refused from the start, so its code has no entry in `closed`.
  expect(String(vm.notice)).toContain('no appointments of this type')
})

// The search starts on the later of today and the day of the next known time. Empty, null and past
// values therefore all give 5 January.
test.each([
  ['no next time is known', '', '2027-01-05', '2027-01-06'],
  ['there is none', null, '2027-01-05', '2027-01-06'],
  ['it has passed', '2027-01-02T15:00:00Z', '2027-01-05', '2027-01-06'],
  ['it is months away', '2027-06-01T15:00:00Z', '2027-06-01', '2027-06-02'],
])('where %s, the first free time can be booked', async (_, next, from, date) => {
  const vm = pick(next)
  await flushPromises()
  // Queued only now: without a reason there is no code, so creating the controller has sent no
  // request.
  ask.mockResolvedValueOnce([{ date, time: '14:00:00' }])
  vm.chooseReason('Physical')
  await flushPromises()
  expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ start_date: from }))
  vm.choose(vm.ofDay[0]!)
  // 2 June can be booked although it is months away, because `isTooFar` exempts the first free
  // day.
  expect([vm.day, vm.isComplete]).toEqual([date, true])
})

test('whoever looks at an earlier day gets back to the first free one, however far away it is', async () => {
  const vm = pick('2027-06-01T15:00:00Z')
  await flushPromises()
  // One answer is for choosing the reason, the other for coming back to 2 June. 31 May is too far
  // ahead, so it requests nothing and uses up no answer.
  for (let visit = 0; visit < 2; visit++) ask.mockResolvedValueOnce([{ date: '2027-06-02', time: '14:00:00' }])
  vm.chooseReason('Physical')
  await flushPromises()
  vm.chooseDay('2027-05-31')
  expect(vm.isTooFar).toBe(true)
  // `maxDate` reaches to the first free day if that lies beyond the usual horizon.
  expect(dateErrors('2027-06-02', vm.limits)).toEqual([])
  vm.chooseDay('2027-06-02')
  await flushPromises()
  expect([vm.isTooFar, vm.ofDay.length]).toEqual([false, 1])
})

test('the next day doesn\'t lead back to the evening before, which the platform counts to it', async () => {
  const vm = pick()
  vm.chooseReason('Physical')
  await flushPromises()
  // 00:30 UTC on the 7th is still the evening of the 6th at the clinic. That time is dropped, and
  // the 9th is the next day with one.
  ask.mockResolvedValueOnce([{ date: '2027-01-07', time: '00:30:00' }, { date: '2027-01-09', time: '14:00:00' }])
  vm.chooseDay('2027-01-07')
  await flushPromises()
  expect([vm.day, vm.ofDay.length]).toEqual(['2027-01-09', 1])

  // Going back to the 8th shows it without times, not the 9th again.
  ask.mockResolvedValueOnce([{ date: '2027-01-09', time: '14:00:00' }])
  // The 8th lies before the 9th now shown, so `chooseDay` sets `isExact` and the day stays even
  // without times.
  vm.chooseDay('2027-01-08')
  await flushPromises()
  expect([vm.day, vm.ofDay.length]).toEqual(['2027-01-08', 0])
})

test('a day may be empty and others not: they stay to be chosen', async () => {
  const vm = pick()
  await flushPromises()
  // An empty list is an answer, unlike a refusal: `closed` gets its entry, and no notice appears.
  ask.mockResolvedValueOnce([])
  vm.chooseReason('Physical')
  await flushPromises()
  expect([vm.notice, vm.ofDay]).toEqual([undefined, []])
})

test('urgent care tells all its times at once: when the last one is taken, there is no other day', async () => {
  const onFailure = vi.fn()
  const vm = effectScope().run(() => bookAppointmentCtrl({
    provider: {}, isUrgentCare: true, mixPanelParentEvent: '', reasons: { Injury: { 'In Person': { code: 'BHM38' } } }, onFailure,
  }))!
  vm.chooseReason('Injury')
  await flushPromises()
  expect(vm.notice).toBeUndefined()
  // For urgent care `hasDays` looks at the times alone, so an empty list is enough for the notice.
  ask.mockResolvedValueOnce([])
  await vm.chooseAgain()
  expect(vm.notice).toBeDefined()
  // After a failed request, choosing another day requests the times again.
  ask.mockRejectedValueOnce(new TypeError())
  // `chooseAgain` sets `isOverbooked`, which keeps the watcher from calling `onFailure`.
  await vm.chooseAgain()
  await flushPromises()
  // The dialog stays open, so that another day can be chosen.
  expect(onFailure).not.toHaveBeenCalled()
  vm.chooseDay('2027-01-06')
  await flushPromises()
  expect(vm.ofDay).toHaveLength(2)
})

test('a time that somebody else has taken is no longer chosen', async () => {
  const vm = pick()
  vm.chooseReason('Physical')
  await flushPromises()
  vm.choose(vm.ofDay[0]!)
  expect(vm.isComplete).toBe(true)
  // The chosen time at 14:00 is gone from the new list, and the one at 15:00 is left.
  ask.mockResolvedValueOnce([{ date: '2027-01-06', time: '15:00:00' }])
  await vm.chooseAgain()
  expect([vm.time, vm.isComplete, vm.ofDay.length]).toEqual([undefined, false, 1])
})

test('what was typed about the visit stays with another reason, and is told only where it is asked for', () => {
  const way = { 'In Person': { code: 'PHYS' } }
  const vm = effectScope().run(() => bookAppointmentCtrl({ provider: {}, mixPanelParentEvent: '', reasons: { Physical: way, Other: way } }))!
  vm.chooseReason('Other')
  vm.context = 'My knee'
  vm.chooseReason('Physical')
  // `context` keeps the typed text, but `selection` passes it on only while `needsContext` holds,
  // here for "Other".
  expect(vm.selection().appointmentContext).toBe('')
  vm.chooseReason('Other')
  expect(vm.selection().appointmentContext).toBe('My knee')
})

test('an appointment stays at its place: where that takes no bookings any more, the practice is called', async () => {
  // Calls from earlier tests would spoil the counts below.
  ask.mockClear()
  // Without `reasons` this moves an appointment. Its code is known from the start, so the times
  // load without choosing a reason.
  const move = (place?: { id: number }) => effectScope().run(() => bookAppointmentCtrl({
    provider: { phone: '+12055550134' }, place, places: [{ id: 32 }], reason: { code: 'PHYS' }, mixPanelParentEvent: '',
  }))!
  const vm = move()
  await flushPromises()
  // Without a `place` nothing is requested, even though the provider has another one.
  expect([ask.mock.calls, vm.times]).toEqual([[], []])
  expect(String(vm.notice)).toContain('tel:+12055550134')
  move({ id: 32 })
  await flushPromises()
  expect(ask).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ practice_location: 32 }))
})

// The rows follow the order of preference: the place's number, the provider's, then another
// place's together with its name.
test.each([
  ['its own number', { place: { phone: '2055550111' }, provider: { phone: '2055550222' } }, '205-555-0111'],
  ['the provider’s', { provider: { phone: '2055550222' }, places: [{ phone: '2055550333' }] }, '205-555-0222'],
  ['that of another place, which it names', { provider: {}, places: [{}, { name: 'Elm Street', phone: '2055550333' }] }, '205-555-0333 (Elm Street)'],
  ['none', { provider: {} }, undefined],
])('a practice whose times can’t be loaded is called by %s', (_, booking, phone) => {
  const { failure } = effectScope().run(() => bookAppointmentCtrl({ mixPanelParentEvent: '', ...booking }))!
  // The match runs from the first number with dashes to the next tag, so it includes a place's
  // name in brackets. Without a number it is undefined.
  expect(/\d{3}-\d{3}-\d{4}[^<]*/.exec(String(failure))?.[0]).toBe(phone)
})

test('reasons and ways that the platform words in the member’s language can be booked', async () => {
  await useLanguage('es')
  const vm = effectScope().run(() => bookAppointmentCtrl({
    provider: {}, mixPanelParentEvent: '', reasons: { Otra: { 'En persona': { code: 'OTH' }, 'Consulta virtual': { code: 'OTHV' } } },
  }))!
  vm.chooseReason('Otra')
  // The names are matched by their translations: "Otra" counts as "Other" and so needs a
  // description.
  expect([vm.offersBoth, vm.needsContext]).toEqual([true, true])
  vm.chooseWay(false)
  expect(vm.code).toBe('OTHV')
  await useLanguage('en')
})
