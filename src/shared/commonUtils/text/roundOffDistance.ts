/** Rounds to whole miles, at least 1. */
export const roundOffDistance = (miles: number): number => Math.round(miles) || 1
