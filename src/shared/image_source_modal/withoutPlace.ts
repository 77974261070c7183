import { BrowserFileAPI } from '../commonUtils/files/browserFiles'
import { DrawingRefused } from '../commonUtils/files/drawingRefusal'
import { clearPlace } from './clearPlace'
import { toPictureFile } from './toPictureFile'

const JPEG = 'image/jpeg'
/** Formats of phone photos. Other pictures may be transparent or animated, so they stay as they are. */
const PHOTOS = [JPEG, 'image/heic', 'image/heif']
/** Recognises HEIC photos by their content, as some are called ".jpg". */
export const isHeic = async (file: File) => /^ftyp(he|mif1|msf1)/.test(await file.slice(4, 12).text().catch(() => ''))

/** Removes the location and other metadata from photos. Rejects when a JPEG can't be read. */
export async function withoutPlace(file: File): Promise<File> {
  const { lastModified, name, type } = file
  if (!PHOTOS.includes(type)) return file
  const address = URL.createObjectURL(file)
  try {
    const picture = await toPictureFile(address)
    return new BrowserFileAPI([picture], name.replace(/\.hei[cf]$/i, '.jpg'), { type: picture.type, lastModified })
  } catch (error) {
    if (error instanceof DrawingRefused || (type === JPEG && !await isHeic(file))) throw error
    // Few browsers can draw a HEIC photo, so it stays one and loses its location alone.
    return new BrowserFileAPI([await clearPlace(file)], name, { type, lastModified })
  } finally {
    URL.revokeObjectURL(address)
  }
}
