import { BrowserFileAPI } from '../commonUtils/files/browserFiles'
import { loadPicture } from '../commonUtils/files/loadPicture'

const TYPE = 'image/jpeg'
/** An iPhone makes an empty picture of a canvas with more than 4096 x 4096 points, and its own photos have more. */
export const LONGEST_SIDE = 4096

/** Every picture goes on as a JPEG, whatever it was. Rejects when there is no picture at the address. */
export async function toPictureFile(address: string): Promise<File> {
  const picture = await loadPicture(address)
  const canvas = document.createElement('canvas')
  const { naturalHeight, naturalWidth } = picture
  const scale = Math.min(1, LONGEST_SIDE / Math.max(naturalWidth, naturalHeight))
  canvas.width = Math.round(naturalWidth * scale)
  canvas.height = Math.round(naturalHeight * scale)
  const brush = canvas.getContext('2d')!
  // A JPEG has no see-through parts and would show them black.
  brush.fillStyle = 'white'
  brush.fillRect(0, 0, canvas.width, canvas.height)
  brush.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, TYPE))
  if (!content) throw new Error('The picture could not be encoded.')
  return new BrowserFileAPI([content], 'image.jpeg', { type: TYPE })
}
