import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { getPicture, getPictures } from './phonePictures'
import type { SelectImageSourceModalCtrl } from './SelectImageSourceModalCtrl'

/** Closes with the addresses of the pictures. Without permission to read photos it stays open. */
export function MultiSelectImageSourceModalCtrl(
  _services: Services, { modalInstance }: { modalInstance: ModalInstance<string[]> },
): SelectImageSourceModalCtrl {
  const cancel = () => modalInstance.dismiss('cancel')
  return {
    takePhoto: () => getPicture('camera').then((address) => modalInstance.close([address]), cancel),
    uploadFromLibrary: () =>
      getPictures().then((addresses) => { if (addresses) modalInstance.close(addresses) }, cancel),
  }
}
