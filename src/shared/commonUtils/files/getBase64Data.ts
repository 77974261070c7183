/*
 * Wraps the reader's events in a promise, which rejects with the reader's own error.
 */
import { BrowserFileReader } from './browserFiles'

/** The file as a data URL. */
export const getBase64Data = (file: Blob): Promise<string> => new Promise((resolve, reject) => {
  const reader = new BrowserFileReader()
  // The result is a string because `readAsDataURL` is used below.
  reader.onload = () => resolve(reader.result as string)
  reader.onerror = () => reject(reader.error)
  reader.readAsDataURL(file)
})
