/*
 * Checks what the dialogs for adding health records do when saving fails without an answer from
 * the server. They may close, as after a successful save, only if the member's summary then shows
 * a record that wasn't there before. The real controllers run on mocked service calls, so each
 * case is set by what the summary holds before and after the attempt. The last test follows a form
 * that is put aside while the member adds a provider, and checks where it may come back.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { registerStates } from '@/core/router'
import { runController } from '@/core/screens'
import moment from '@/core/texts/moment'
import '@/services'
import '@/modules/my_health/clinicalSummaryService'
import '@/modules/my_health/healthDataService'
import '@/modules/my_health/myHealthService'
import '@/modules/settings/allergies/allergiesService'
import { getDateConfig } from '@/shared/commonUtils/dates/getDateConfig'
import { AddClinicalDataModalCtrl } from './AddClinicalDataModalCtrl'
import { addEditDiagnosisCtrl } from './addEditDiagnosisCtrl'
import { ADD_MANUALLY } from './health_provider_modal/HealthProviderModalCtrl'

const { clinicalSummaryService, commonUtils, dynamicSettingsService, myHealthService, throttle } = Orvia.services
// The dialogs get the real date limits, while the success message is replaced by a stub.
Object.assign(commonUtils, { getDateConfig, showSuccessToast: vi.fn() })
vi.spyOn(throttle, 'countFailedStatus').mockImplementation(() => {})
vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({} as never)
for (const ask of ['getEncounterVisitChoices', 'getImmunizationChoices'] as const) vi.spyOn(clinicalSummaryService, ask).mockResolvedValue([])
/**
 * Status -1 with empty data stands for a lost answer: the record may have been stored or not. The
 * failing saves below all reject with this one error.
 */
const cut = new ApiError(-1, { status: -1, data: {}, config: { url: '', method: 'POST', params: {} } })
/**
 * The same local day goes into the entered forms and into the summary's records, so that they can
 * match by date.
 */
const day = moment().format('YYYY-MM-DD')

const visit = { description: 'Sick Visit', encounter_date: day }
const dose = (date: string) => ({ practitioner: 'Dr. Ortiz', date })
/**
 * The dates become entries of a single immunization. `doses('2020-01-05', day)` is one 'Hepatitis
 * B' with two entries, so a new dose doesn't lengthen the list of immunizations and shows only
 * inside the record.
 */
const doses = (...dates: string[]) => ({ immunizations: [{ name: 'Hepatitis B', multiple_practitioners: dates.map(dose) }] })
const encounter = { encounterDate: day, physicianId: { id: 1 }, visitType: 'Sick Visit' }
const immunization = { immunization: { id: 3, display_text: 'Hepatitis B' }, immunization_dates: [{ id: 1, timestamp: day }] }

// The columns are the title, the kind of record, what the member enters, the summary before and
// after the save, and how often the dialog should close. An undefined "before" means that the
// first summary couldn't be read, so a visit found later proves nothing.
test.each([
  ['a visit that never arrived isn\'t taken for another one of that day', 'encounters', encounter, { encounters: [visit] }, { encounters: [visit] }, 0],
  ['an earlier visit isn\'t taken for it where nobody knows what was there', 'encounters', encounter, undefined, { encounters: [visit] }, 0],
  ['a second visit of one day has arrived', 'encounters', encounter, { encounters: [visit] }, { encounters: [visit, visit] }, 1],
  ['a dose that never arrived isn\'t taken for earlier ones', 'immunization', immunization, doses('2020-01-05'), doses('2020-01-05'), 0],
  ['a dose has arrived in the record of earlier ones', 'immunization', immunization, doses('2020-01-05'), doses('2020-01-05', day), 1],
])('after a lost answer, %s', async (_, type, entry, before, after, closed) => {
  // The first reading gets `before`, or fails if there is none, and later readings get `after`.
  // This relies on the dialog reading the summary once ahead of the save.
  vi.spyOn(clinicalSummaryService, 'getClinicalSummaryOverview')
    .mockImplementationOnce(async () => before ? { summary: before } as never : Promise.reject(cut)).mockResolvedValue({ summary: after } as never)
  // Both kinds of save fail, so that the rows of the table can share one body whatever their type.
  for (const add of ['addEncounters', 'addImmunization'] as const) vi.spyOn(clinicalSummaryService, add).mockRejectedValue(cut)
  const modalInstance = { close: vi.fn() }
  const { scope, vm } = runController(AddClinicalDataModalCtrl, { params: {}, type, modalInstance })
  const { form, saveData } = vm as AddClinicalDataModalCtrl
  Object.assign(form, entry)
  // The check of the summary has to be part of what `saveData` awaits, as the calls of `close` are
  // counted right after it.
  await saveData()
  expect(modalInstance.close).toHaveBeenCalledTimes(closed)
  scope.stop()
})

// The member already has a diagnosis of the same name with id 1. If only [1] is found afterwards,
// the new one is missing and the dialog stays open. With [1, 2] there is one more, and it closes.
test.each([
  ['the first one isn\'t taken for it', [1], 0],
  ['it counts once it is there', [1, 2], 1],
])('a diagnosis came back, and the answer is lost: %s', async (_, after, closed) => {
  // The records differ in nothing but their id, so the name alone can't tell the new diagnosis
  // from the old one.
  const overview = (...ids: number[]) =>
    ({ summary: { diagnosis: ids.map((id) => ({ id, name: 'Kidney Stones', diagnosis_age: 0, self_reported: true })) } }) as never
  vi.spyOn(clinicalSummaryService, 'getClinicalSummaryOverview').mockResolvedValueOnce(overview(1)).mockResolvedValue(overview(...after))
  vi.spyOn(myHealthService, 'addMemberHLD').mockRejectedValue(cut)
  vi.spyOn(myHealthService, 'getHLDAddChoices').mockResolvedValue({ status_choices: [], severity_choices: [] })
  vi.spyOn(myHealthService, 'searchHLD').mockResolvedValue([])
  const modalInstance = { close: vi.fn() }
  const { scope, vm } = runController(addEditDiagnosisCtrl, { params: {}, modalInstance })
  const dialog = vm as addEditDiagnosisCtrl
  // Lets the promises from opening the dialog settle before its fields are filled in.
  await flushPromises()
  Object.assign(dialog, { selectedDiagnose: { id: 9, name: 'Kidney Stones' } })
  // Taking the day from the dialog's own limits keeps it within what the dialog accepts.
  Object.assign(dialog.form, { status: 1, severity: 1, diagnosis_end_date: dialog.dates.minDate })
  await dialog.save()
  expect(modalInstance.close).toHaveBeenCalledTimes(closed)
  scope.stop()
})

test('a form that waits for its provider goes on where it was begun, and nowhere else', async () => {
  registerStates([{ name: 'add_doctor_facility', url: '/add-doctor/?params&doctorsOnly' }])
  // The provider dialog answers at once that the provider will be added manually, which is the
  // choice that makes the form wait.
  vi.spyOn(Orvia.services.modalService, 'open').mockReturnValue({ result: Promise.resolve(ADD_MANUALLY) } as never)
  const modalInstance = { close() {} } as never
  const open = (page: string, type: string) => {
    // The address must be set before the controller runs, because the page is part of what decides
    // whether a waiting form belongs here.
    location.hash = `#/${page}/?params=1`
    return runController(AddClinicalDataModalCtrl, { params: {}, type, modalInstance }).vm as AddClinicalDataModalCtrl
  }
  const begun = open('care-need/1', 'immunization')
  begun.form.immunization = { id: 3 } as never
  await begun.choosePhysician()
  // The order matters. Another page and another type come first and must neither get the form nor
  // use it up. The third place matches and gets id 3. The fourth is the same place again and gets
  // nothing, since a form is handed back only once.
  const places = [['care-need/2', 'immunization'], ['care-need/1', 'encounters'], ['care-need/1', 'immunization'], ['care-need/1', 'immunization']]
  expect(places.map(([page, type]) => open(page!, type!).form.immunization?.id)).toEqual([undefined, undefined, 3, undefined])
})
