import { getBase64Data } from './getBase64Data'
import { getFileObjectFromData } from './getFileObjectFromData'
import { loadPicture } from './loadPicture'
import { validateAndRotateBase64Data } from './validateAndRotateBase64Data'

/** Lays an upright picture on its side. Resolves with the file and its Base64 text. */
export async function validateAndRotateBase64Image(file: File, degrees = -90): Promise<[file: File, base64: string]> {
  const data = await getBase64Data(file)
  const { naturalWidth, naturalHeight } = await loadPicture(data)
  const isWide = naturalWidth > naturalHeight
  const result = isWide ? data : await validateAndRotateBase64Data(data, degrees)
  return [isWide ? file : getFileObjectFromData(result, file.name), result.split('base64,')[1]!]
}
