/** Reads "a.b" of a record. Without a path, or from a string, it returns the whole. */
export function valueAt(record: unknown, path?: string): unknown {
  const keys = path && typeof record !== 'string' ? path.split('.') : []
  return keys.reduce((value, key) => (value as Record<string, unknown> | undefined)?.[key], record)
}

/** The lines below an option's text; none without a path. */
export const linesOf = (record: unknown, path?: string) => (path ? valueAt(record, path) as string[] : [])
