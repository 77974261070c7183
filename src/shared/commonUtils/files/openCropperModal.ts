import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { CropperInputs } from '@/shared/image_cropper/ImageCropperCtrl'

/** Resolves with the part of the picture that the member keeps. */
export const openCropperModal = (
  file: File, aspectRatio?: number, cropType: string | null = null, heading = '', mixPanelParentEvent = '',
): Promise<HTMLCanvasElement> => Orvia.services.modalService.open<HTMLCanvasElement>({
  templateUrl: OV_CONSTANTS.templateUrls.imageCropper, controller: 'ImageCropperCtrl',
  size: 'SIZE_414', windowClass: 'animate-bottom', keyboard: false, backdrop: 'static',
  resolve: { file, aspectRatio, cropType, heading, mixPanelParentEvent } satisfies Omit<CropperInputs, 'modalInstance'>,
}).result
