import { sanitizeInput } from './sanitizeInput'

/** Removes markup from the named texts of a record, by default from all. */
export const sanitizeObject = <Item extends object>(record: Item, fieldNames = Object.keys(record)): Item =>
  Object.fromEntries(Object.entries(record).map(([name, value]) =>
    [name, typeof value === 'string' && fieldNames.includes(name) ? sanitizeInput(value) : value])) as Item
