/** What the platform has nothing for, a list or a record in it, may come as `null`. */
export const recordsOf = <T>(list: readonly (T | null | undefined)[] | null | undefined): T[] =>
  (list ?? []).filter((one): one is T => one != null)
