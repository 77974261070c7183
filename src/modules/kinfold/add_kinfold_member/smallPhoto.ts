import { loadPicture } from '@/shared/commonUtils/files/loadPicture'

const SIZE = 512

/** Scales a photo down, as the draft is kept in sessionStorage, which has little room. */
export async function smallPhoto(data: string): Promise<string> {
  const picture = await loadPicture(data)
  const scale = Math.min(1, SIZE / Math.max(picture.naturalWidth, picture.naturalHeight))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.naturalWidth * scale)
  canvas.height = Math.round(picture.naturalHeight * scale)
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/jpeg', .85)
}
