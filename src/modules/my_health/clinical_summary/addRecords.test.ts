import { expect, test, vi } from 'vitest'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import { addRecords } from './addRecords'

const { KINFOLD_ALL_PERMISSION: ALL, KINFOLD_READ_PERMISSION: READ, SECTIONS_MAP } = OV_CONSTANTS

test.each([
  ['encounters', ALL, true], ['encounters', READ, false], ['vitals', ALL, false], ['somethingElse', ALL, false],
])('an address that asks for the form of %s, with right %s to encounters, opens one: %s', (typeOfModal, right, opens) => {
  const { rootScope, services } = Orvia
  rootScope.kinfoldSectionPermissions = sectionPermissions({ [SECTIONS_MAP.encounter]: right }, false)
  const open = vi.spyOn(services.modalService, 'open').mockReturnValue({ result: new Promise(() => {}), close() {}, dismiss() {} })
  addRecords(services, { isShowModal: 'true', typeOfModal }, () => Promise.resolve()).openAskedFor()
  expect(open.mock.calls.length > 0).toBe(opens)
  open.mockRestore()
})
