import { expect, test, vi } from 'vitest'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import { addRecords } from './addRecords'

const { KINFOLD_ALL_PERMISSION: ALL, KINFOLD_READ_PERMISSION: READ, SECTIONS_MAP } = OV_CONSTANTS
const { rootScope, services } = Orvia

registerStates([
  { name: 'clinical_summary', url: '/clinical/?params&isShowModal&typeOfModal&defaultOption&scrollTo' },
  { name: 'add_medicine', url: '/medicine/?params' },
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
