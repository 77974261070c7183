/*
 * Checks what the add dialog does when an upload fails with a 504, so that only the list of
 * documents can tell whether the page arrived. The dialog must close in the one case and stay open
 * in the other.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/shared/image_source_modal/cameraFactory'
import { runController } from '@/core/screens'
import moment from '@/core/texts/moment'
import '@/services'
import '../medical_documents/medicalDocsService'
import { MedicalDocAddModalCtrl } from './MedicalDocAddModalCtrl'

const { commonUtils, medicalDocsService } = Orvia.services
commonUtils.showSuccessToast = vi.fn()

test.each([
  ['the first page isn\'t taken for the second, whose answer was lost', [1], 0],
  ['a page that has arrived all the same counts as added', [1, 2], 1],
])('%s', async (_, after, closed) => {
  // Created just now, so a page's age never rules it out.
  const page = (id: number) => ({ id, name: 'MRI', created_at: moment.utc().format() })
  // The first reading of the list has page 1 alone; later ones have the pages in `after`.
  vi.spyOn(medicalDocsService, 'getMedicalDocsOverview').mockResolvedValueOnce([page(1)] as never).mockResolvedValue(after.map(page) as never)
  vi.spyOn(medicalDocsService, 'addMedicalDocs').mockRejectedValue(new ApiError(504, { data: {}, config: {} } as never))
  const modalInstance = { close: vi.fn() }
  const { scope, vm } = runController(MedicalDocAddModalCtrl, { params: {}, extra_data: {}, modalInstance })
  const dialog = vm as MedicalDocAddModalCtrl
  // Sets the file directly, without going through `takeFile`.
  Object.assign(dialog, { name: 'MRI', file: new File(['scan'], 'scan.pdf') })
  await dialog.saveData()
  expect(modalInstance.close).toHaveBeenCalledTimes(closed)
  scope.stop()
})
