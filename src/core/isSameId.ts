/** Ids come as numbers in some answers, and as texts in others. */
export const isSameId = (one: unknown, other: unknown) => String(one) === String(other)
