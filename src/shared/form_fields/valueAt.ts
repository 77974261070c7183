/** Reads "a.b" of a record; without a path, the record itself. */
export function valueAt(record: unknown, path?: string): unknown {
  const keys = path ? path.split('.') : []
  return keys.reduce((value, key) => (value as Record<string, unknown> | undefined)?.[key], record)
}

/** Without a path there are none. */
export const linesOf = (record: unknown, path?: string) => (path ? valueAt(record, path) as string[] : [])
