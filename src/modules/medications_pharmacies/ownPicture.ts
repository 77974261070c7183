import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'

/** Lets the member crop a photo. Returns a data URL or an error, or neither if they cancel. */
export async function cropOwnPicture(
  file: File, heading?: string, mixPanelParentEvent?: string,
): Promise<{ picture?: string, error?: string | Markup }> {
  const { commonUtils } = Orvia.services
  const canvas = await commonUtils.openCropperModal(file, 1, null, heading, mixPanelParentEvent).catch(() => undefined)
  if (!canvas) return {}
  const picture = canvas.toDataURL('image/jpeg')
  const error = await commonUtils.checkMedicationImage(commonUtils.getFileObjectFromData(picture, 'prescription_pic.png'))
  return error ? { error } : { picture }
}
