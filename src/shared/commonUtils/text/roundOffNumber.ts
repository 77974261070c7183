/**
 * Shifts the decimal point, rounds and shifts back: 98.64 with one digit becomes 986.4, 986 and
 * then 98.6.
 */
export const roundOffNumber = (value: number, digits = 0): number => Math.round(value * 10 ** digits) / 10 ** digits
