import { BrowserFileAPI } from '../commonUtils/files/browserFiles'
import { drawingRefusal, DrawingRefused } from '../commonUtils/files/drawingRefusal'
import { loadPicture } from '../commonUtils/files/loadPicture'

const TYPE = 'image/jpeg'
/** The size of most photos. iPhones leave a canvas of more than 4096 x 4096 points empty. */
const MOST_POINTS = 4096 * 3072

/** Scale at which a picture is drawn. It limits the area, not the longest side, so long screenshots stay readable. */
export const drawnScale = ({ naturalHeight, naturalWidth }: { naturalHeight: number, naturalWidth: number }) =>
  Math.min(1, Math.sqrt(MOST_POINTS / (naturalWidth * naturalHeight)))

/** Converts any picture to a JPEG. Rejects when there is no picture at the address. */
export async function toPictureFile(address: string): Promise<File> {
  // Check before loading the picture: browsers that protect canvas data only ask the member for permission right after a press.
  const refusal = drawingRefusal()
  const picture = await loadPicture(address)
  if (refusal) throw new DrawingRefused(refusal)
  const canvas = document.createElement('canvas')
  const scale = drawnScale(picture)
  canvas.width = Math.round(picture.naturalWidth * scale)
  canvas.height = Math.round(picture.naturalHeight * scale)
  const brush = canvas.getContext('2d')!
  // JPEG has no transparency and would turn it black.
  brush.fillStyle = 'white'
  brush.fillRect(0, 0, canvas.width, canvas.height)
  brush.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, TYPE))
  if (!content) throw new Error('The picture could not be encoded.')
  return new BrowserFileAPI([content], 'image.jpeg', { type: TYPE })
}
