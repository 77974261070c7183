/*
 * Turns a picked file into a cropped JPEG, and checks its size against the limit in the settings.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { getFileObjectFromData } from '@/shared/commonUtils/files/getFileObjectFromData'
import { isLargerThan, noLimitsMessage, sizeMessage } from '@/shared/commonUtils/files/imageMessages'
import { openCropperModal } from '@/shared/commonUtils/files/openCropperModal'
import type { Photo } from '../wizard/forms'

/** Lets the member crop a photo. One that is too large is shown, but never sent. */
export async function choosePhoto(picked: File): Promise<Photo | undefined> {
  // A failed or dismissed crop ends here with undefined, so the caller learns of no new photo.
  const canvas = await openCropperModal(picked, 1, OV_CONSTANTS.CROP_TYPE).catch(() => undefined)
  if (!canvas) return
  const data = canvas.toDataURL('image/jpeg')
  const file = getFileObjectFromData(data, 'profile_pic.jpg')

  // Without the settings the limit is unknown, so the photo gets a problem and no file.
  const settings = await Orvia.services.dynamicSettingsService.anonymousDynamicSettings().catch(() => undefined)
  if (!settings) return { data, problem: noLimitsMessage() }
  // A limit of zero also falls back to the constant.
  const limit = settings.image_max_size || OV_CONSTANTS.PROFILE_IMAGE_SIZE_MB
  return isLargerThan(file, limit) ? { data, problem: sizeMessage(limit) } : { data, file }
}
