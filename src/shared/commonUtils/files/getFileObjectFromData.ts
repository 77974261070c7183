/*
 * Turns a Base64 data URL back into a file with the given name.
 */
import { BrowserFileAPI } from './browserFiles'

export function getFileObjectFromData(dataUrl: string, fileName: string): File {
  // "data:image/png;base64,AAAA" gives the header "data:image/png;", whose second piece between
  // ":" and ";" is the type.
  const [header = '', content = ''] = dataUrl.split('base64,')
  const bytes = Uint8Array.from(atob(content), (sign) => sign.charCodeAt(0))
  return new BrowserFileAPI([bytes], fileName, { type: header.split(/[:;]/)[1] })
}
