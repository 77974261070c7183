import { sanitizeInput } from './sanitizeInput'

/** The record with the named texts made safe, or all of them. */
export const sanitizeObject = <Item extends object>(record: Item, fieldNames = Object.keys(record)): Item =>
  Object.fromEntries(Object.entries(record).map(([name, value]) =>
    [name, typeof value === 'string' && fieldNames.includes(name) ? sanitizeInput(value) : value])) as Item
