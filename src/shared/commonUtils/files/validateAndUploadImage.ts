import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { getFileObjectFromData } from './getFileObjectFromData'
import { isLargerThan, noLimitsMessage, sizeMessage } from './imageMessages'
import { openCropperModal } from './openCropperModal'

interface ValidatedImage { data: string, file: File }
/** Why a picture was refused, in the member's language. */
export interface ImageRefusal { errorMessage?: string | Markup, warningMessage?: string }

const refuse = (refusal: ImageRefusal) => Promise.reject(refusal)

/**
 * Lets the member crop the picture and checks the result. Never settles if
 * they cancel. Views from outside packages pass `_scope`, which is unused.
 */
export async function validateAndUploadImage(
  file: File | null | undefined, _scope?: unknown, analyticsPrefix = '', aspectRatio = 1,
  cropType: string = OV_CONSTANTS.CROP_TYPE,
): Promise<ValidatedImage> {
  if (!file) return refuse({ warningMessage: translate('Please upload a valid image file') })
  const canvas = await openCropperModal(file, aspectRatio, cropType, '', analyticsPrefix)
    .catch(() => new Promise<never>(() => {}))
  const data = canvas.toDataURL('image/jpeg')
  const cropped = getFileObjectFromData(data, 'profile_pic.jpg')

  const settings = await Orvia.services.dynamicSettingsService.memberDynamicSettings()
    .catch(() => refuse({ errorMessage: noLimitsMessage() }))
  const limit = settings.image_max_size
  return isLargerThan(cropped, limit) ? refuse({ errorMessage: sizeMessage(limit!) }) : { data, file: cropped }
}
