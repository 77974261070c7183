/** A comma before three digits, as in "1,240" and "12,400.50", stands for thousands; any other is a decimal point. */
const THOUSANDS = /^[1-9]\d{0,2}(,\d{3})+(?!\d)/

/** Reads a number of the platform's, or a typed one, in any notation: "1,240.50", "$640.00", "28,4". Undefined if it is none. */
export function numberOf(value: unknown): number | undefined {
  if (typeof value === 'number') return Number.isFinite(value) ? value : undefined
  const text = typeof value === 'string' ? value.replace(/[\s$]/g, '') : ''
  const [, isNegative, digits = ''] = /^([-(−]?)(.*?)\)?$/.exec(text)!
  const plain = THOUSANDS.test(digits) ? digits.replaceAll(',', '') : digits.replace(',', '.')
  return /^(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) * (isNegative ? -1 : 1) : undefined
}
