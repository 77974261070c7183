import { BrowserFileAPI } from '../commonUtils/files/browserFiles'
import { loadPicture } from '../commonUtils/files/loadPicture'

const TYPE = 'image/jpeg'

/** Every picture goes on as a JPEG, whatever it was. Rejects when there is no picture at the address. */
export async function toPictureFile(address: string): Promise<File> {
  const picture = await loadPicture(address)
  const canvas = document.createElement('canvas')
  canvas.width = picture.naturalWidth
  canvas.height = picture.naturalHeight
  const brush = canvas.getContext('2d')!
  // A JPEG has no see-through parts and would show them black.
  brush.fillStyle = 'white'
  brush.fillRect(0, 0, canvas.width, canvas.height)
  brush.drawImage(picture, 0, 0)
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, TYPE))
  if (!content) throw new Error('The picture could not be encoded.')
  return new BrowserFileAPI([content], 'image.jpeg', { type: TYPE })
}
