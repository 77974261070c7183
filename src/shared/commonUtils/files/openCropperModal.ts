import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Resolves with the part of the picture that the member keeps. */
export const openCropperModal = (
  file: File, aspectRatio?: number, cropType: string | null = null, heading = '', mixPanelParentEvent = '',
): Promise<HTMLCanvasElement> => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.imageCropper, controller: 'ImageCropperCtrl', keyboard: false, backdrop: 'static',
  resolve: { file, aspectRatio, cropType, heading, mixPanelParentEvent },
}).result
