/** The records of a list. The platform may send `null` for an empty list, or for a record in it. */
export const recordsOf = <T>(list: readonly (T | null | undefined)[] | null | undefined): T[] =>
  (list ?? []).filter((one): one is T => one != null)
