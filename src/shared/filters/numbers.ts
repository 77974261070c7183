import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { numberOf } from '@/core/texts/numberOf'
import { toFarenheit } from '../commonUtils/text/toFarenheit'
import { inchesIn, isCelsius, unitOf } from './units'
import type { Unit } from './units'

type Factors = Partial<Record<Unit, number>>
const TO_KILOGRAMS: Factors = { ton: 1000, gm: 0.001, stone: 6.35029, lbs: 0.453592, ounce: 0.0283495 }
const FROM_KILOGRAMS: Factors = { ton: 0.001, gm: 1000, stone: 0.157473, lbs: 2.20462, ounce: 35.274 }
const factorOf = (factors: Factors, unit?: string) => factors[unitOf(unit)!] ?? 1
const dollars = new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' })

const filters = {
  /** Rounded, with no more decimals than the number had. */
  decimalNumber(number: number, places = 2): string {
    const decimals = String(number).split('.')[1]?.length ?? 0
    const rounded = Math.round((number + Number.EPSILON) * 10 ** places) / 10 ** places
    return rounded.toFixed(Math.min(decimals, places))
  },

  /** The letter of the n-th answer. */
  toChar(n: number): string {
    if (n < 1 || n > 26) throw new RangeError('Number of answer choices for a question must be less than 27')
    return String.fromCharCode(OV_CONSTANTS.INT_TO_CHAR_CONSTANT + n)
  },

  /** 5'10" */
  toFeetInch(length: number, unit?: string): string {
    // 5'6" is often written down as 167.6 cm, which is a trifle less.
    const inches = Math.floor(inchesIn(length, unit) + .05)
    return `${Math.floor(inches / 12)}'${inches % 12 ? `${inches % 12}"` : ''}`
  },

  /** What is in Fahrenheit already stays as it is. */
  toFahrenheit: (degrees: number, unit?: string): number => isCelsius(degrees, unit) ? toFarenheit(degrees) : degrees,

  /** Converts a weight, without rounding it. Without a known unit it counts as kilograms. */
  massConversion: (value: number, targetUnit?: string, sourceUnit?: string): number =>
    value * factorOf(TO_KILOGRAMS, sourceUnit) * factorOf(FROM_KILOGRAMS, targetUnit),

  /** Dollars; a negative amount stands in parentheses. */
  remNeg(amount: number | string | null | undefined): string {
    const number = numberOf(amount === null || amount === '' ? 0 : amount)
    if (number === undefined) return ''
    const text = dollars.format(Math.abs(number))
    return number < 0 ? `(${text})` : text
  },

  /** Without the zeros at the end. */
  priceFormat: (value: number | string): string => String(numberOf(value) ?? ''),

  loopInRange(list: number[], first: number, last: number): number[] {
    for (let number = first; number <= last; number++) list.push(number)
    return list
  },
}

type NumberFilters = typeof filters
declare module '@/core/orvia' { interface Filters extends NumberFilters {} }
Object.assign(Orvia.filters, filters)
