/*
 * Rounds to two decimals: 37 gives 333 / 5 + 32 = 98.6.
 */
import { roundOffNumber } from './roundOffNumber'

export const toFarenheit = (celsius: number): number => roundOffNumber(9 * celsius / 5 + 32, 2)
