/*
 * Two decimals also hide floating-point remainders, so 98.6 gives exactly 37.
 */
import { roundOffNumber } from './roundOffNumber'

export const toCelsius = (fahrenheit: number): number => roundOffNumber(5 * (fahrenheit - 32) / 9, 2)
