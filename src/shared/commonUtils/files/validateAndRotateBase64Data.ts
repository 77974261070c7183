/*
 * Loads a picture and draws it turned on a new canvas that is just large enough for it.
 */
import { loadPicture } from './loadPicture'

function rotate(picture: HTMLImageElement, degrees: number) {
  const { naturalWidth: width, naturalHeight: height } = picture
  const angle = degrees * Math.PI / 180
  // The absolute values keep the sides positive for any angle. At -90 degrees, 800 by 600 becomes
  // 600 by 800.
  const [sin, cos] = [Math.abs(Math.sin(angle)), Math.abs(Math.cos(angle))]
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(height * sin + width * cos)
  canvas.height = Math.round(height * cos + width * sin)

  const brush = canvas.getContext('2d')!
  // The origin has to move to the centre before the turn, as a canvas rotates about its origin.
  brush.translate(canvas.width / 2, canvas.height / 2)
  brush.rotate(angle)
  brush.drawImage(picture, -width / 2, -height / 2)
  return canvas.toDataURL()
}

/** The picture turned about its centre, as a PNG. */
export const validateAndRotateBase64Data = async (dataUrl: string, degrees = -90): Promise<string> =>
  rotate(await loadPicture(dataUrl), degrees)
