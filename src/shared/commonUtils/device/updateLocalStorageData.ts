/** Changes one field of a record in local storage. */
export function updateLocalStorageData(key: string, field: string, value: unknown) {
  const record = JSON.parse(localStorage.getItem(key) ?? '{}') as object
  localStorage.setItem(key, JSON.stringify({ ...record, [field]: value }))
}
