/** Reads "a.b" of a record; without a path, the record itself. */
export function valueAt(record: unknown, path?: string): unknown {
  const keys = path ? path.split('.') : []
  return keys.reduce((value, key) => (value as Record<string, unknown> | undefined)?.[key], record)
}
