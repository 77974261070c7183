import { toRaw } from 'vue'

const idOf = (value: unknown) => (value as { id?: unknown } | null | undefined)?.id

/** Records that came from the server twice are the same when their ids are. */
export const isSameOption = (a: unknown, b: unknown): boolean =>
  toRaw(a) === toRaw(b) || (idOf(a) !== undefined && idOf(a) === idOf(b))
