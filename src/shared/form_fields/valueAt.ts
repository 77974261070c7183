/** Reads "a.b" of a record; without a path, the record itself. A plain text is all there is of it. */
export function valueAt(record: unknown, path?: string): unknown {
  const keys = path && typeof record !== 'string' ? path.split('.') : []
  return keys.reduce((value, key) => (value as Record<string, unknown> | undefined)?.[key], record)
}

/** Without a path there are none. */
export const linesOf = (record: unknown, path?: string) => (path ? valueAt(record, path) as string[] : [])
