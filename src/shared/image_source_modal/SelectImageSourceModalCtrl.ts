import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { getPicture } from './phonePictures'

interface Inputs { showHelp?: string | null, modalInstance: ModalInstance<string> }

/** Closes with the address of the picture. */
export function SelectImageSourceModalCtrl({ modalService }: Services, { showHelp, modalInstance }: Inputs) {
  const take = (source: 'camera' | 'library') =>
    getPicture(source).then(modalInstance.close, () => modalInstance.dismiss('cancel'))

  async function takePhoto() {
    if (showHelp === 'card') {
      const help = modalService.open({ templateUrl: OV_CONSTANTS.templateUrls.takePhotoModal })
      if (!await help.result.then(() => true, () => false)) return
    }
    await take('camera')
  }

  return { takePhoto, uploadFromLibrary: () => take('library') }
}
export type SelectImageSourceModalCtrl = ReturnType<typeof SelectImageSourceModalCtrl>
