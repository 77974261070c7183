/**
 * Counts the filters that are set: a filled list counts once, an empty one not at all.
 */
export const getFilterCount = (filters: object): number =>
  Object.values(filters).filter((value: unknown) => Array.isArray(value) ? value.length : value).length
