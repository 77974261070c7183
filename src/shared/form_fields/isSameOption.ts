import { toRaw } from 'vue'

type Known = { id?: unknown, value?: unknown } | null | undefined
const keyOf = (option: unknown) => (option as Known)?.id ?? (option as Known)?.value

/** Records that came from the server twice are the same when their ids are, or their values where they have no id. */
export const isSameOption = (a: unknown, b: unknown): boolean =>
  toRaw(a) === toRaw(b) || (keyOf(a) !== undefined && keyOf(a) === keyOf(b))
