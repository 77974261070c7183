import { BrowserFileAPI } from './browserFiles'

/** Reads a chosen file at once, as it may be deleted, moved or unplugged before it is sent. */
export const copyOf = async (file: File): Promise<File> =>
  new BrowserFileAPI([await file.arrayBuffer()], file.name, { type: file.type, lastModified: file.lastModified })
