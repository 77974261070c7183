/** Sets `id` on each entry: its index in a list, its key in a record. */
export function addIndexWithEvent<Item extends object>(entries: Item[]): (Item & { id: number })[]
export function addIndexWithEvent<Item extends object>(entries: Record<string, Item>): Record<string, Item & { id: string }>
export function addIndexWithEvent(entries: object[] | Record<string, object>) {
  const isList = Array.isArray(entries)
  for (const [key, entry] of Object.entries(entries)) if (entry) Object.assign(entry, { id: isList ? Number(key) : key })
  return entries
}
