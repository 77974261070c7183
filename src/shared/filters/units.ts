import { searchable } from '@/core/texts/contains'

/** Spellings of each unit, in English and Spanish. */
const WRITTEN = {
  mm: /^(mm|mill?imet\w+)$/, cm: /^(cms?|centimet\w+)$/, m: /^(m|met(er|re|ro)s?)$/, km: /^(km|kilomet\w+)$/,
  in: /^(in|inch(es)?|"|pulgadas?)$/, ft: /^(ft|foot|feet|'|pies?)$/,
  ton: /^(tons?|tonnes?)$/, kg: /^(kgs?|kilos?|kilogram\w+)$/, gm: /^(gm?s?|gram\w+)$/,
  stone: /^(st|stones?)$/, lbs: /^(lbs?|pounds?|libras?)$/, ounce: /^(oz|ounces?|onzas?)$/,
  Celsius: /^(c|cel|celsius|centigra\w+)$/, Farenheit: /^(f|fah?renheit)$/,
}
export type Unit = keyof typeof WRITTEN

/** The unit behind spellings such as "lbs.", "[lb_av]" or "degrees Celsius"; nothing for an unknown one. */
export function unitOf(text?: string | null): Unit | undefined {
  const plain = searchable(text).replace(/&deg;|[°º\s.()[\]]/g, '').replace(/^(deg(rees?)?|grados?)|_(i|us|av)$/g, '')
  return (Object.keys(WRITTEN) as Unit[]).find((unit) => WRITTEN[unit].test(plain))
}

const INCHES: Partial<Record<Unit, number>> = { mm: 0.0393701, cm: 0.393701, in: 1, ft: 12, m: 39.3701, km: 39370.1 }
/** In inches; 300 centimetres. */
const TALLEST = 118
/** A body height in inches. If its unit is missing or impossible, the number decides: mm above 300, cm above 100, else inches. */
export function inchesIn(length: number, text?: string | null): number {
  const inches = length * (INCHES[unitOf(text)!] ?? NaN)
  return inches <= TALLEST ? inches : length * INCHES[length > 300 ? 'mm' : length > 100 ? 'cm' : 'in']!
}

/** Whether a temperature is in Celsius. Without a unit, up to 50 degrees count as Celsius. */
export function isCelsius(degrees: number, text?: string | null): boolean {
  const unit = unitOf(text)
  return unit === 'Celsius' || (unit !== 'Farenheit' && degrees <= 50)
}
