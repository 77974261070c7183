import { inBrowser } from '@/core/storage/stored'

/** Changes one field of a record in local storage. */
export function updateLocalStorageData(key: string, field: string, value: unknown) {
  const record = inBrowser<object>(key)
  record.set({ ...record.get(), [field]: value })
}
