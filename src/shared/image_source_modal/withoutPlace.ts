import { BrowserFileAPI } from '../commonUtils/files/browserFiles'
import { DrawingRefused } from '../commonUtils/files/drawingRefusal'
import { toPictureFile } from './toPictureFile'

const JPEG = 'image/jpeg'
/** Formats of phone photos. Other pictures may be transparent or animated, so they stay as they are. */
const PHOTOS = [JPEG, 'image/heic', 'image/heif']
/** Recognises HEIC photos by their content, as some are called ".jpg". */
export const isHeic = async (file: File) => /^ftyp(he|mif1|msf1)/.test(await file.slice(4, 12).text().catch(() => ''))

/** Removes the location and other metadata from photos. Rejects when a JPEG can't be read. */
export async function withoutPlace(file: File): Promise<File> {
  if (!PHOTOS.includes(file.type)) return file
  const address = URL.createObjectURL(file)
  try {
    const picture = await toPictureFile(address)
    return new BrowserFileAPI([picture], file.name.replace(/\.hei[cf]$/i, '.jpg'), { type: picture.type, lastModified: file.lastModified })
  } catch (error) {
    // If the browser can't draw a HEIC photo, return it unchanged.
    if (!(error instanceof DrawingRefused) && (file.type !== JPEG || await isHeic(file))) return file
    throw error
  } finally {
    URL.revokeObjectURL(address)
  }
}
