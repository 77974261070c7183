/*
 * Checks the size before the name, so a file that fails both gets the message about its size. No
 * file means no message.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { extensionOf } from './extensionOf'
import { isLargerThan, noLimitsMessage, sizeMessage } from './imageMessages'

/** What is wrong with the picture of a medicine, if anything. */
export async function checkMedicationImage(file: File | null | undefined): Promise<string | Markup | undefined> {
  if (!file) return
  // A failed request becomes `undefined` here, so the caller gets a message instead of a
  // rejection.
  const settings = await Orvia.services.dynamicSettingsService.memberDynamicSettings().catch(() => undefined)
  if (!settings) return noLimitsMessage()
  const { pill_image_max_size: limit } = settings
  // `limit!` holds because `isLargerThan` is false for every file when there is no limit.
  if (isLargerThan(file, limit)) return sizeMessage(limit!)

  const { IMAGE_EXTENSIONS } = OV_CONSTANTS
  // The name decides, not `file.type`: "pill.PNG" counts as "png".
  if (IMAGE_EXTENSIONS.includes(extensionOf(file.name))) return
  return translate('Please upload a valid image file. Allowed formats are: [[extensionList]]',
    { extensionList: IMAGE_EXTENSIONS.join(', ') })
}
