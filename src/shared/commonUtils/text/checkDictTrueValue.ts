/**
 * True if at least one value is truthy; an empty record gives false.
 */
export const checkDictTrueValue = (record: object): boolean => Object.values(record).some(Boolean)
