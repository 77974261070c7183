import { expect, test, vi } from 'vitest'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import { leaveFor } from '@/core/openPage'
import { registerStates, router } from '@/core/router'
import { runController } from '@/core/screens'
import '@/shared/commonUtils/later'
import '@/modules/my_health/clinicalSummaryService'
import '@/modules/settings/allergies/allergiesService'
import { AddClinicalDataModalCtrl } from '../modals/AddClinicalDataModalCtrl'
import { ADD_MANUALLY } from '../modals/health_provider_modal/HealthProviderModalCtrl'
import { addRecords } from './addRecords'

const { KINFOLD_ALL_PERMISSION: ALL, KINFOLD_READ_PERMISSION: READ, SECTIONS_MAP } = OV_CONSTANTS
const { rootScope, services } = Orvia

registerStates([
  { name: 'clinical_summary', url: '/clinical/?params&isShowModal&typeOfModal&defaultOption&scrollTo' },
  { name: 'add_medicine', url: '/medicine/?params' },
  { name: 'add_doctor_facility', url: '/add-doctor/?params' },
])
router.urlService.listen()
async function arrive(typeOfModal: string) {
  await router.stateService.go('clinical_summary', { isShowModal: 'true', typeOfModal })
  return addRecords(services, router.globals.params, () => Promise.resolve()).openAskedFor()
}

test.each([
  ['encounters', ALL, true], ['encounters', READ, false], ['vitals', ALL, false], ['somethingElse', ALL, false],
])('an address that asks for the form of %s, with right %s to encounters, opens one: %s', async (typeOfModal, right, opens) => {
  rootScope.kinfoldSectionPermissions = sectionPermissions({ [SECTIONS_MAP.encounter]: right }, false)
  const open = vi.spyOn(services.modalService, 'open').mockReturnValue({ result: new Promise(() => {}), close() {}, dismiss() {} })
  expect(await arrive(typeOfModal)).toBe(opens)
  if (opens) await vi.waitFor(() => expect(open).toHaveBeenCalled())
  expect(open.mock.calls.length > 0).toBe(opens)
  open.mockRestore()
})

test('the browser\'s "Back" leads from a form that the address asked for to the summary, and not to the form again', async () => {
  rootScope.kinfoldSectionPermissions = sectionPermissions({}, true)
  await arrive('medications')
  await vi.waitFor(() => expect(router.globals.current.name).toBe('add_medicine'))
  history.back()
  await vi.waitFor(() => expect(router.globals.current.name).toBe('clinical_summary'))
  expect(router.globals.params.isShowModal).toBeUndefined()
})

test('an encounter that waits for its provider is there again, though the member has looked something up meanwhile', async () => {
  vi.spyOn(services.modalService, 'open').mockReturnValue({ result: Promise.resolve(ADD_MANUALLY), close() {}, dismiss() {} } as never)
  const openForm = () => runController(AddClinicalDataModalCtrl, { params: {}, type: 'encounters', modalInstance: { close() {} } }).vm as AddClinicalDataModalCtrl
  const begun = openForm()
  begun.form.encounterDate = '2026-12-01'
  await begun.choosePhysician()
  for (const page of ['add_medicine', 'clinical_summary']) await leaveFor<string>(page)
  addRecords(services, router.globals.params, () => Promise.resolve())
  expect(openForm().form.encounterDate).toBe('2026-12-01')
})
