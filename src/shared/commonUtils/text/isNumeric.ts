/**
 * Blank texts are ruled out first, because `Number('')` is 0 and would pass.
 */
export const isNumeric = (value: unknown): boolean =>
  (typeof value === 'number' || (typeof value === 'string' && value.trim() !== '')) && Number.isFinite(Number(value))
