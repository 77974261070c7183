// @vitest-environment jsdom
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { registerStates, router } from '@/core/router'
import { readWayBack } from '@/core/wayBack'
import '@/shared/commonUtils/later'
import type { MemberPharmaceutical, PrescriptionSubmission } from '../medicineRecords'
import '../prescriptionService'
import { newReminder } from '../medication_reminders/reminderForm'
import { AddMedicationCtrl } from './AddMedicationCtrl'
import { changesOf, emptyForm, forgetSent, formOf, isHalfFilled, keepForm, keepRefused, readForm } from './prescriptionForm'

// Keeps the real module and wraps `readWayBack` in a mock that calls the real function. A test can
// then replace one answer, and all other calls behave as usual.
vi.mock('@/core/wayBack', async (original) => {
  const real = await original<{ readWayBack: () => object }>()
  return { ...real, readWayBack: vi.fn(real.readWayBack) }
})

vi.stubGlobal('scrollTo', () => {})
// The states have to be registered before a test navigates, as the router can only go to states it
// knows.
registerStates(['support', 'add_medicine', 'medication_details', 'medications_pharmacies'].map((name) =>
  ({ name, url: `/${name}/?params&memberPharmaceuticalId` })))

// Each row gives the medicines found before the first try, the number of adds, the corrections
// sent and the page reached. In the first, 107 wasn't there before, so finding it later shows that
// the lost try was saved: it is corrected, not added again. In the second it was there all along,
// so finding it proves nothing and the medicine is sent a second time.
test.each([
  ['that are changed after the answer got lost reach the medicine that was added all the same', [], 1, [[107, ['08:00']]], 'ADD_MEDICATION_SUCCESS'],
  ['of a lost try are not taken for kept where members had the medicine before', [{ id: 107, pharmaceutical: { id: 7 } }], 2, [], 'ADD_PHOTOS'],
])('times %s', async (_, before, tries, corrected, page) => {
  const lost = new ApiError(-1, { status: -1, data: {}, config: { url: '', method: 'POST', params: {} } })
  vi.spyOn(Orvia.services.throttle, 'countFailedStatus').mockImplementation(() => {})
  const addPrescription = vi.fn(() => Promise.reject(lost))
  const editPrescription = vi.fn((_body: PrescriptionSubmission, _id: number) => Promise.resolve())
  // The answers come in this order: what the member had before, then a failure, so that the first
  // try can't be settled at once, then the list with the medicine in it.
  const search = vi.fn().mockResolvedValueOnce({ prescriptions: before }).mockRejectedValueOnce(lost).mockResolvedValue({ prescriptions: [{ id: 107, pharmaceutical: { id: 7 } }] })
  const services = {
    ...Orvia.services, $featureFlags: { fetchedFeatureFlags: {} }, commonUtils: { showSuccessToast() {} }, mixPanelService: { trackEvent() {} },
    doctorsService: { getOwnPhysicians: async () => [] }, locationFactory: { getLocation() {} }, profileService: { getProfile: async () => ({}) },
    medicPharmaciesService: { search }, prescriptionService: {
      addPrescription, editPrescription, getPrescriptionCategoryChoices: async () => ({ choices: [] }),
      getPrescriptionDosages: async () => [{ id: 7 }], getPrescriptionImagesChoices: async () => [],
    },
  } as unknown as Services
  // Kept before the controller is created, which then opens with this form filled in. The dosage
  // has the id 7, the same as the pharmaceutical that `search` finds.
  keepForm({
    ...emptyForm({ id: 1 }), page: 'ADD_PHOTOS', medicine: { id: 'Lorazepam', display_text: 'Lorazepam' }, dosage: { id: 7 },
    reminder: { ...newReminder(), frequency: 'Every Day', timesPerDay: 1, dayTime: ['21:15'] },
  })
  const vm = effectScope().run(() => AddMedicationCtrl(services, { params: {} } as never))!
  await flushPromises()

  await vm.addPrescription()
  // Changed between the tries, so the time that the lost try may have saved, 21:15, is no longer
  // the one the member wants.
  vm.data.reminder.dayTime[0] = '08:00'
  await vm.addPrescription()
  expect(addPrescription).toHaveBeenCalledTimes(tries)
  expect(editPrescription.mock.calls.map(([{ alert }, id]) => [id, alert!.day_time])).toEqual(corrected)
  expect(vm.page.name).toBe(page)
})

/**
 * The instructions repeat the time of day, so one argument changes both, and the test can see that
 * each of them was taken from the newest record.
 */
const medicine = (rx_id: string, dayTime: string) => ({
  id: 62, pharmaceutical: { id: 7, name: 'Metformin' }, rx_id, instructions_for_use: dayTime, medication_type: { id: 1 },
  alert: { frequency: 3, interval: 1, day_time: [dayTime], medication_alert: true, refill_alert: true },
}) as unknown as MemberPharmaceutical
const opened = formOf(medicine('1', '08:00'))

// In the first row the form was opened with 08:00 and the platform now has 21:00; only the number
// was changed here, so 21:00 must survive. In the second the platform has the number 2 from a lost
// try. Setting it back to 1 equals what the form was opened with, so it counts as a change only
// because `sent` remembers the 2.
test.each([
  ['a reminder that was moved elsewhere stays when the number of the prescription is changed here', opened, '2', medicine('1', '21:00')],
  ['a number that a lost try has saved can be set back, also after a reload',
    { ...opened, sent: [...opened.sent!, changesOf({ ...opened, rxId: '2' })] }, '1', medicine('2', '21:00')],
])('%s', async (_, kept, rxId, newest) => {
  const editPrescription = vi.fn((_body: PrescriptionSubmission, _id: number) => Promise.resolve())
  const services = {
    ...Orvia.services, $featureFlags: { fetchedFeatureFlags: {} }, commonUtils: { showSuccessToast() {} }, locationFactory: { getLocation() {} },
    doctorsService: { getOwnPhysicians: async () => [] }, profileService: { getProfile: async () => ({}) },
    prescriptionService: {
      editPrescription, getPrescriptionCategoryChoices: async () => ({ choices: [] }), getPrescriptionDosages: async () => [{ id: 7 }],
      getPrescriptionImagesChoices: async () => [], getPrescriptionOverview: async () => newest,
    },
  } as unknown as Services
  keepForm(kept)
  // Answers once as if the page had been opened from the details of medicine 62, so the controller
  // changes that medicine instead of adding one.
  vi.mocked(readWayBack).mockReturnValueOnce({ back: 'medication_details', params: { memberPharmaceuticalId: 62 } })
  const vm = effectScope().run(() => AddMedicationCtrl(services, { params: {} } as never))!
  await flushPromises()
  vm.data.rxId = rxId
  await vm.addPrescription()
  expect(editPrescription).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ rx_id: rxId, alert: expect.objectContaining({ day_time: ['21:00'], instructions_for_use: '21:00' }) }), 62)
})

// The section itself is fully permitted in both rows; only the second argument of
// `sectionPermissions` differs. Without it neither the member's doctor nor "Other" is offered, and
// "None" remains in either case.
test.each([[false, []], [true, ['Dr. Lena Ortiz', 'Other']]])('providers are offered to whoever may see and add them: %s', async (hasAll, offered) => {
  Orvia.rootScope.kinfoldSectionPermissions = sectionPermissions({ [OV_CONSTANTS.SECTIONS_MAP.medication]: OV_CONSTANTS.KINFOLD_ALL_PERMISSION }, hasAll)
  const services = {
    ...Orvia.services, $featureFlags: { fetchedFeatureFlags: {} }, locationFactory: { getLocation() {} }, medicPharmaciesService: { search: async () => ({}) },
    doctorsService: { getOwnPhysicians: async () => [{ id: 3, user: { full_name: 'Dr. Lena Ortiz' } }] },
    prescriptionService: { getPrescriptionCategoryChoices: async () => ({ choices: [] }) }, profileService: { getProfile: async () => ({}) },
  } as unknown as Services
  const vm = effectScope().run(() => AddMedicationCtrl(services, { params: {} } as never))!
  await flushPromises()
  expect(vm.doctors.map(({ name }) => name)).toEqual([...offered, 'None'])
})

// Both rounds forget what was sent for pharmaceutical 7. The form with dosage 7 goes, while the
// one with dosage 8 belongs to another medicine and has to stay.
test('what arrives late takes no form of the next medicine away', () => {
  const begin = (id: number) => keepForm({ ...emptyForm({ id: 1 }), medicine: { id: 'Statin', display_text: 'Statin' }, dosage: { id } as never })
  const left = [7, 8].map((id) => {
    begin(id)
    forgetSent({ pharmaceutical: 7 } as PrescriptionSubmission)
    return readForm()?.dosage?.id
  })
  expect(left).toEqual([undefined, 8])
})

/**
 * The refusal names the medicine inside a second `data`, as the error's own `data` is the whole
 * body of the answer.
 */
const already = new ApiError(400, {
  status: 400, data: { data: { pharmaceutical_already_exists: [{ pharmaceutical_name: 'Metformin' }] } }, config: { url: '', method: 'POST', params: {} },
})
/** Services of a member who already has Metformin. */
const forNewOnes = {
  ...Orvia.services, $featureFlags: { fetchedFeatureFlags: {} }, locationFactory: { getLocation() {} }, medicPharmaciesService: { search: async () => ({}) },
  mixPanelService: { trackEvent() {} }, doctorsService: { getOwnPhysicians: async () => [] }, profileService: { getProfile: async () => ({}) },
  prescriptionService: {
    addPrescription: () => Promise.reject(already), getPrescriptionCategoryChoices: async () => ({ choices: [] }), getPrescriptionDosages: async () => [],
  },
} as unknown as Services

test('a medicine that was given up isn\'t added in place of the next one, nor after a reload; one that was refused, or left for its doctor, is there again', async () => {
  // Set when the add is sent, so the test decides when the refusal arrives, here after the page
  // has been opened anew.
  let refuse: (error: ApiError) => void
  const addPrescription = () => new Promise((_, reject) => { refuse = reject })
  const services = { ...forNewOnes, prescriptionService: { ...forNewOnes.prescriptionService, addPrescription } } as unknown as Services
  let page = effectScope()
  // Simulates one visit: it ends the previous controller, enters the page's state, creates a
  // controller there and leaves again. The order matters, as the controller has to start while
  // `add_medicine` is the current state.
  async function open() {
    page.stop()
    page = effectScope()
    await leaveFor('add_medicine')
    const vm = page.run(() => AddMedicationCtrl(services, { params: {} } as never))!
    await leaveFor('support')
    return vm
  }
  const amoxicillin = { ...emptyForm({ id: 1 }), page: 'ADD_REMINDER' as const, medicine: { id: 'Amoxicillin', display_text: 'Amoxicillin' }, dosage: { id: 7 } }
  const sent = await open()
  Object.assign(sent.data, amoxicillin)
  const answer = sent.addPrescription()
  // The add is still unanswered, and the new visit starts with the search instead of the medicine
  // that was left.
  expect((await open()).page.name).toBe('FIND_MEDICATION')
  refuse!(new ApiError(400, { status: 400, data: {}, config: { url: '', method: 'POST', params: {} } }))
  await answer
  const { data, page: { name } } = await open()
  // The refusal came after the member had left, yet the next visit brings the medicine back, on
  // the page `ADD_MEDICATION` and not on `ADD_REMINDER`, from which it was sent.
  expect([name, data.medicine]).toEqual(['ADD_MEDICATION', amoxicillin.medicine])

  // Puts a form in place as if it remained from before a reload. A fresh visit drops it, both from
  // the page and from what `readForm` returns.
  keepForm(amoxicillin)
  const next = await open()
  expect([next.page.name, readForm()]).toEqual(['FIND_MEDICATION', undefined])

  // The same medicine keeps what was filled in, another one starts empty.
  const choose = (id: string) => next.selectPrescription({ id, display_text: id })
  choose('Amoxicillin')
  next.data.rxId = '7'
  next.startOver()
  choose('Amoxicillin')
  expect(next.data.rxId).toBe('7')
  keepRefused({ ...amoxicillin, medicine: { id: 'Metformin', display_text: 'Metformin' }, dosage: { id: 8 } })
  // Choosing "Other" leaves the form for the doctor to be added, so it has to be there again on a
  // later visit.
  next.selectPhysician({ id: 'Other', name: 'Other' })
  // The visits run one after another and each takes one form: first the refused Metformin, then
  // the Amoxicillin with the number 7, which was left for its doctor. The third finds none, so a
  // form is given back just once.
  expect([(await open()).data.medicine?.id, (await open()).data.rxId, (await open()).data.medicine]).toEqual(['Metformin', '7', undefined])
  next.startOver()
  choose('Lisinopril')
  expect(next.data.rxId).toBeUndefined()
})

// All three rows end at the search with a number filled in beforehand; the last value tells
// whether the form still counts as half filled. Only going back a step keeps it so.
test.each<[string, (vm: AddMedicationCtrl) => unknown, boolean]>([
  ['gives a new medicine up has nothing to lose', (vm) => vm.cancel(), false],
  ['goes back a step may come back to it', (vm) => vm.goBack(), true],
  ['has it already, and looks for another one, has nothing to lose', async (vm) => { await vm.addPrescription(); vm.startOver() }, false],
])('whoever %s', async (_, does, loses) => {
  const vm = effectScope().run(() => AddMedicationCtrl(forNewOnes, { params: {} } as never))!
  vm.selectPrescription({ id: 'Metformin', display_text: 'Metformin' })
  vm.data.rxId = '7'
  await does(vm)
  expect([vm.page.name, isHalfFilled(vm.data)]).toEqual(['FIND_MEDICATION', loses])
})

// Both rows open the add page from the details with `waits`. In the first the controller starts
// right there and leads back to the details. In the second the member passes through the cabinet
// and opens the page anew, without `waits`, so it stays open.
test.each([
  ['are there again for whom the browser leads back to its change', [], 'medication_details'],
  ['wait for none that is added from the cabinet', ['medications_pharmacies', 'add_medicine'], 'add_medicine'],
] as const)('the details of a medicine %s', async (_, next, page) => {
  await leaveFor('medication_details', { memberPharmaceuticalId: 62 })
  await openPage('add_medicine', {}, { waits: true })
  // Each page is awaited before the next is opened, so the navigations follow one another in the
  // order of the row.
  for (const name of next) await openPage(name)
  effectScope().run(() => AddMedicationCtrl(forNewOnes, { params: {} } as never))
  await flushPromises()
  expect(router.globals.current.name).toBe(page)
})
