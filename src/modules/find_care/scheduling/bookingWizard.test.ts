/*
 * Checks the booking wizard, alone and through the two dialogs built on it, mostly by what a
 * patient would lose or be told wrongly. The service methods that matter to a case are replaced by
 * spies on `Orvia.services`, which the imports of '@/areas' and '@/services' fill. Wizards and
 * controllers run in an `effectScope`, as their watchers need one outside a component. Many cases
 * set the wizard's state directly to start in the middle of a booking, and await `flushPromises`
 * wherever watchers and requests must settle before the next step.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope, h } from 'vue'
import { isTypedAtStake } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { encodeParams } from '@/core/wayBack'
import '@/areas'
import '@/services'
import { behaviours } from '@/shared/behaviours'
import OvForm from '@/shared/forms/ov_form.vue'
import { useForm } from '@/shared/forms/useForm'
import { scheduleAppointmentsStepsModalCtrl } from '../modals/schedule_appointment/scheduleAppointmentsStepsModalCtrl'
import { scheduleUrgentCareAppointmentModalCtrl } from '../modals/urgent_care/scheduleUrgentCareAppointmentModalCtrl'
import { bookingWizard } from './bookingWizard'
import { patientNumber, patientOfProfile, visitorOf } from './patient'
import PatientFields from './patient_fields.vue'

test('the practice gets the date of birth that was given last, not the one from the search', async () => {
  const { accountsService, schedulingService } = Orvia.services
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(schedulingService, 'getAppointmentProtocol').mockResolvedValue({ next_protocol: { id: 'AT1', type: 'age', message: 'Born?' } })
  // The empty objects stand for a booking and a dialog that this case doesn't use.
  const wizard = effectScope().run(() => bookingWizard({
    booking: {} as never, modalInstance: {} as never, report() {}, userData: { selectedUserId: 'someone_else', dateOfBirth: '1990-05-14' },
  }))!
  wizard.ask({
    providerId: 21, placeId: 32, dateOfBirth: '1990-05-14', mixPanelParentText: '', onCareOptions() {}, onNotFit() {}, onFailure() {}, closeModal() {},
  })
  await flushPromises()
  // A function, so that both values are read afresh after each change.
  const shown = () => [wizard.asksForDob, wizard.visitor().patient.dob]
  expect(shown()).toEqual([true, '1990-05-14'])
  // The date of birth from the search was another child's.
  wizard.knownDob = '1992-01-02'
  expect(shown()).toEqual([true, '1992-01-02'])
  // The answer outranks `knownDob` and ends the asking, whereas a new `knownDob` merely changed
  // the date on show.
  wizard.protocol!.answer(0, '1988-03-03')
  expect(shown()).toEqual([false, '1988-03-03'])
})

// Both lookups meet `null` where an object is expected. Names fall back to empty text while the
// city is kept, and a missing registration gives no number, which `book` then leaves out of its
// request.
test('nobody is kept from booking by what the platform leaves out of their profile or their registration', () => {
  expect(patientOfProfile({ id: 1, user: null!, city: 'Birmingham' })).toMatchObject({ first_name: '', city: 'Birmingham' })
  expect(patientNumber(null)).toEqual({})
})

test('whoever lives in apartment 4 books with what is on file', () => {
  const patient = patientOfProfile({
    id: 1, user: { first_name: 'Ada', last_name: 'Fenwick', phone: '+12055550142', gender_code: 'F' },
    address_line_1: '1 Bay St', address_line_2: '4', city: 'Birmingham', state: 'AL', zipcode: '35203',
  } as MemberProfile, 'ada@sample.test')
  const form = useForm()
  // Mounted for real, because the form's validity comes from the rules of the fields inside it.
  // The fields' templates need `$t` and the behaviours plugin.
  mount(OvForm, {
    props: { form }, global: { mocks: { $t: translate }, plugins: [behaviours] },
    slots: { default: () => h(PatientFields, { patient, states: [{ value: 'AL', displayText: 'Alabama' }] }) },
  })
  // The bare '4' on file counts as valid without the patient touching it, and goes to the practice
  // as '#4'.
  expect([form.valid, visitorOf(patient).address_2]).toEqual([true, '#4'])
})

const ada = { visit_for: { userData: { id: 'ada', display_text: 'Ada Fenwick' } }, patientAge: 42 }
const other = { userData: { id: 'someone_else', display_text: 'Someone else' } }
/**
 * Spread into both the search and the expected result: where to look stays the same, whoever the
 * patient is.
 */
const place = { locationSelect: { id: 1 }, zipcode: '35222', distance: { id: 10, display_text: '10 miles' } }
// The columns are the search so far, whether the visit is for someone else, their known date of
// birth, and what the next search says about the patient. In the first row the age of 42 has to
// go, as it was the member's. In the second, a birth eight years ago gives 8 instead. In the
// third, the 8 stays, because nothing contradicts it. In the last, both the other person and their
// age disappear.
test.each([
  ['somebody else, though the search was for the member', ada, true, undefined, { visit_for: other }],
  ['a child whose birth is known', ada, true, moment().subtract(8, 'years'), { visit_for: expect.objectContaining(other), patientAge: 8 }],
  ['a child of whom the search knows the age alone', { patientAge: 8 }, true, undefined, { patientAge: 8 }],
  ['the member, though the search was for a child', { visit_for: other, patientAge: 8 }, false, undefined, {}],
])('another place is looked for near where the last one was, on behalf of the patient: %s', (_, searched, isForOther, knownDob, next) => {
  // Encoded, because the wizard expects the search in the form in which the list page keeps it.
  const wizard = effectScope().run(() => bookingWizard({ booking: {} as never, modalInstance: {} as never, report() {}, searched: encodeParams({ ...searched, ...place }) }))!
  Object.assign(wizard, { isForOther, knownDob })
  expect(wizard.toSearchFor()).toEqual({ ...next, ...place })
})

test('whom a visit is for is a loss once the next step no longer shows it, and what was typed for it always is', () => {
  // The same object goes to the wizard and to `isTypedAtStake`, since what is at stake is looked
  // up by dialog.
  const dialog = {} as never
  const wizard = effectScope().run(() => bookingWizard({ booking: {} as never, modalInstance: dialog, report() {} }))!
  // Changes add up from call to call: the third still has the patient chosen in the second, and
  // the last two are still at step 2.
  const asks = (change: object) => {
    Object.assign(wizard, change)
    return isTypedAtStake(dialog)
  }
  // Choosing a patient at step 1 is no loss, as the choice is still in view. At step 2 it is one,
  // until the choice is cleared. The typed 'My knee' counts even without a patient.
  expect([asks({}), asks({ isForOther: true }), asks({ step: 2 }), asks({ isForOther: undefined }), asks({ picker: { context: 'My knee' } })])
    .toEqual([false, false, true, false, true])
})

test('when the time is taken, "Back" leads on and the details that were changed stay', () => {
  const wizard = effectScope().run(() => bookingWizard({ booking: {} as never, modalInstance: {} as never, report() {} }))!
  const filled = { address_1: '1 Bay St', city: 'Birmingham', email: 'a@b.test', first_name: 'Ada', last_name: 'Fenwick', phone_number: '2055550142', sex_at_birth: 'F', state: 'AL', zip: '35203' }
  // The picker is a stub with just enough for the wizard to return to the times.
  Object.assign(wizard, { step: 3, patient: { ...wizard.patient, ...filled }, picker: { screen: 'main', chooseAgain() {} } })
  wizard.edit()
  wizard.patient.city = 'Tuscaloosa'
  wizard.chooseAgain()
  wizard.back()
  // Step 1 shows that "Back" went on from the times instead of merely ending the editing.
  // 'Tuscaloosa' shows that it didn't restore the 'Birmingham' from before `edit`.
  expect([wizard.step, wizard.patient.city]).toEqual([1, 'Tuscaloosa'])
})

test('a patient\'s date of birth is known at another place, and another patient\'s isn\'t', async () => {
  const { accountsService, doctorsService, profileService, schedulingService } = Orvia.services
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  vi.spyOn(profileService, 'getProfile').mockResolvedValue({})
  const practice_locations = [32, 33].map((practice_location_id) => ({ practice_location_id, can_book_appointment: true }))
  // The `null` among the locations is deliberate: a gap in the doctor's profile mustn't keep the
  // other places from being chosen.
  vi.spyOn(doctorsService, 'doctorProfile').mockResolvedValue({ id: 21, user: {}, practice_locations: [null, ...practice_locations] } as never)
  const ask = vi.spyOn(schedulingService, 'getAppointmentProtocol').mockResolvedValue({ next_protocol: { id: 'AT1', type: 'age', message: 'Born?' } })
  const vm = effectScope().run(() => scheduleAppointmentsStepsModalCtrl(Orvia.services, {
    modalInstance: {} as never, providerData: { id: 21 }, userData: { selectedUserId: 'ada' },
  }))!
  vm.wizard.chooseEmergency(false)
  // `true` means that the visit is for someone else, although the search was for Ada.
  vm.wizard.choosePatient(true)
  await flushPromises()
  const asked = []
  // Place 32 is asked about without a date, then with the one answered. Place 33 gets the same
  // date, as the patient is the same. Switching to the member drops it. Neighbouring pairs differ,
  // so a change that sent no new request would show up as a repeated pair.
  for (const change of [() => vm.choosePlace(32), () => vm.wizard.protocol!.answer(0, '1988-03-03'), () => vm.choosePlace(33), () => vm.wizard.choosePatient(false)]) {
    change()
    await flushPromises()
    const { date_of_birth, practice_location } = ask.mock.lastCall![0]
    asked.push([practice_location, date_of_birth])
  }
  expect(asked).toEqual([[32, undefined], [32, '1988-03-03'], [33, '1988-03-03'], [33, undefined]])
})

test('a guest, who can\'t look, reads what a lost answer means, and isn\'t sent to another time by their own first try', async () => {
  const { accountsService, appStorage, commonUtils, schedulingService } = Orvia.services
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  const tell = vi.spyOn(commonUtils, 'openAppointmentNoLongerAvailableModal').mockReturnValue({} as never)
  // Builds the errors for this case. Those with -1 carry no data and play the answers that got
  // lost.
  const failed = (status: number, data?: unknown) => new ApiError(status, { status, data, config: { method: 'POST', url: '' } } as never)
  const taken = failed(400, { data: { api_error: OV_CONSTANTS.errorMessageCatalog.urgentCareOverbookingErrorCheckString } })
  // The single rejection is used up first; after that, registration succeeds without a number. The
  // first press therefore fails before any booking is sent.
  vi.spyOn(schedulingService, 'registerAppointmentMember').mockResolvedValue(null as never).mockRejectedValueOnce(failed(-1))
  // The lost answer comes at the second press, the first that gets as far as booking. From the
  // third on, the time is taken.
  vi.spyOn(schedulingService, 'bookVelmontAppointment').mockRejectedValue(taken).mockRejectedValueOnce(failed(-1))
  appStorage.set('is_guest_session', true)
  const vm = effectScope().run(() => scheduleUrgentCareAppointmentModalCtrl(Orvia.services, {
    modalInstance: { close() {} } as never, practiceLocationData: { facilityName: 'Bayside', facilityCode: 'BHM38' },
  }))!
  // Being a guest matters while the controller is set up. Removing the flag at once keeps it from
  // later tests, even if an expectation here fails.
  appStorage.remove('is_guest_session')
  const selection = () => ({ time: { UTCSlot: '2027-01-04T14:00:00' } })
  Object.assign(vm.wizard, { step: 3, picker: { selection, chooseAgain() {} } })
  const read = []
  for (let press = 0; press < 4; press++) {
    await vm.book()
    read.push([/may already be booked/.test(String(vm.wizard.booking.failure)), tell.mock.calls.length])
    // Moves the mocked clock on, so that the presses don't all fall in the same instant.
    vi.setSystemTime(Date.now() + 1_000)
  }
  // Comes before the expectation, so that a failure doesn't leave later tests with a mocked clock.
  vi.useRealTimers()
  // Press 1 failed at registration, so nothing can be booked. Press 2 lost the booking's answer,
  // so the text says that it may be. Press 3 finds the time taken, perhaps by press 2, and keeps
  // that text without a notice. Press 4 is told that the spot is gone.
  expect(read).toEqual([[false, 0], [true, 0], [true, 0], [false, 1]])
})

test('a spot that could not be reserved leaves the details that were typed for another try', async () => {
  const { accountsService, commonUtils, schedulingService } = Orvia.services
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  // Fails at registration with an error that doesn't say the time is taken, which is the path that
  // leads to the general message.
  vi.spyOn(schedulingService, 'registerAppointmentMember').mockRejectedValue(new ApiError(500, { config: { method: 'POST', url: '' } } as never))
  const tell = vi.spyOn(commonUtils, 'genericInfoModal').mockReturnValue()
  const close = vi.fn()
  const vm = effectScope().run(() => scheduleUrgentCareAppointmentModalCtrl(Orvia.services, {
    modalInstance: { close } as never, practiceLocationData: { facilityName: 'Bayside', facilityCode: 'BHM38' },
  }))!
  Object.assign(vm.wizard, { isForOther: true, step: 3, picker: { selection: () => ({ time: { UTCSlot: '2027-01-04T14:00:00' } }) } })
  vm.wizard.patient.first_name = 'Gina'
  await vm.book()
  // One message, no closing, and the typed name still there: all three are needed for another try.
  expect([tell.mock.calls.length, close.mock.calls.length, vm.wizard.patient.first_name]).toEqual([1, 0, 'Gina'])
})

test('a booking goes on when what it no longer needs fails late: the profile of who isn\'t the patient, times for a reason that is gone', async () => {
  const { accountsService, doctorsService, profileService } = Orvia.services
  vi.spyOn(accountsService, 'getStateOptions').mockResolvedValue([])
  // Replaced at once, as a promise runs its executor synchronously. The placeholder gives `fail` a
  // value and a type beforehand.
  let fail = (_: ApiError) => {}
  // One promise serves both the profile and the times, so a single call makes both fail at a
  // moment of the test's choosing.
  const late = new Promise<never>((_, reject) => { fail = reject })
  vi.spyOn(profileService, 'getProfile').mockReturnValue(late)
  vi.spyOn(doctorsService, 'getAppointmentProviderSlots').mockReturnValue(late)
  const [close, onFailure] = [vi.fn(), vi.fn()]
  const { wizard } = effectScope().run(() => scheduleUrgentCareAppointmentModalCtrl(Orvia.services, {
    modalInstance: { close } as never, practiceLocationData: { facilityName: 'Bayside', facilityCode: 'BHM38' }, userData: { selectedUserId: 'ada' },
  }))!
  await flushPromises()
  // By now the member's profile has been asked for, and this choice makes it unnecessary while the
  // request is still open.
  wizard.choosePatient(true)
  await flushPromises()
  // Set by hand, because without an answer about an emergency the controller doesn't ask for a
  // protocol.
  Object.assign(wizard, { protocol: { careOptions: {} } })
  await flushPromises()
  wizard.choose({ provider: {}, reasons: { Cold: { 'In Person': { code: 'BHM38' } } }, isUrgentCare: true, mixPanelParentEvent: '', onFailure })
  // Starts the request for times that is still open when its reason goes away below.
  wizard.picker!.chooseReason('Cold')
  await flushPromises()
  // The same step that the dialog takes when a place turns out not to fit.
  wizard.protocol!.careOptions = undefined
  await flushPromises()
  fail(new ApiError(500, { config: { method: 'GET', url: '' } } as never))
  await flushPromises()
  // `close` would have been called if the profile's error still counted, and `onFailure` if that
  // of the times did.
  expect([close.mock.calls.length, onFailure.mock.calls.length]).toEqual([0, 0])
})
