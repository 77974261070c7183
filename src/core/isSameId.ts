/** The platform may name a record by a number in one place, and by a text in another. */
export const isSameId = (one: unknown, other: unknown) => String(one) === String(other)
