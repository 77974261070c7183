import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'

/** The part of a photograph that the member keeps, as a data URL, or what is wrong with it. Neither, when they leave it. */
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
