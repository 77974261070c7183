/*
 * Offers two ways to supply a document, the camera or a file, and passes either result out by
 * closing the dialog.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { getPicture } from '../image_source_modal/phonePictures'

/** Closes with the address of a photograph, or with a file. */
export function DocSourceModalCtrl(_services: Services, { modalInstance }: { modalInstance: ModalInstance<string | File> }) {
  return {
    allowedFiles: OV_CONSTANTS.ALLOWED_FILES.join(','),
    // When no picture comes, the dialog is dismissed with "cancel", so the opener receives no
    // address.
    openCamera: () => getPicture('camera').then(modalInstance.close, () => modalInstance.dismiss('cancel')),
    chooseFile: (file: File) => modalInstance.close(file),
  }
}
export type DocSourceModalCtrl = ReturnType<typeof DocSourceModalCtrl>
