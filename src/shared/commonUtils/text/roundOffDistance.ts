/** Whole miles. No place is shown as 0 miles away. */
export const roundOffDistance = (miles: number): number => Math.round(miles) || 1
