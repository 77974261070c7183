import { toRaw } from 'vue'

type Known = { id?: unknown, value?: unknown } | null | undefined
const keyOf = (option: unknown) => (option as Known)?.id ?? (option as Known)?.value
/** An id may be a number in a list, and a text in the record that names it. */
const plain = (value: unknown) => (typeof value === 'number' ? String(value) : toRaw(value))

/** Compares records by id, or by value if they have none, as the same record may have come from the server twice. */
export const isSameOption = (a: unknown, b: unknown): boolean =>
  plain(a) === plain(b) || (keyOf(a) !== undefined && plain(keyOf(a)) === plain(keyOf(b)))
