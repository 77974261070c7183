/**
 * Returns a new random UUID; browsers offer this only in secure contexts.
 */
export const getUUID = (): string => crypto.randomUUID()
