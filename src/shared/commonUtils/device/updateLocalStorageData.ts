/*
 * Sets one field of a stored record and keeps the others, starting a new record if there is none.
 */
import { inBrowser } from '@/core/storage/stored'

export function updateLocalStorageData(key: string, field: string, value: unknown) {
  const record = inBrowser<object>(key)
  record.set({ ...record.get(), [field]: value })
}
