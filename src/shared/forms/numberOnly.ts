interface NumberRules {
  min?: string | number
  max?: string | number
  /** Left out: only digits are valid. False: a sign, too. True: a sign and a point. */
  decimalAllowed?: boolean
}

const NUMBER = /^\s*[+-]?\d+(\.\d+)?\s*$/
/** Limits from the platform may be null. */
export const isSet = (bound?: string | number | null): bound is string | number => bound != null && bound !== ''

/** Error keys of a text that should be a number. */
export function numberOnly(value: unknown, { min, max, decimalAllowed }: NumberRules = {}): string[] {
  const text = String(value ?? '')
  if (!text) return []
  const errors = decimalAllowed === undefined && /\D/.test(text) ? ['numberInvalid'] : []
  if (!NUMBER.test(text)) return [...errors, 'isNotNumber']

  const number = Number(text)
  if (!Number.isInteger(number) && !decimalAllowed) return [...errors, 'integer']
  if (isSet(min) && number < Number(min)) errors.push('isMin')
  if (isSet(max) && number > Number(max)) errors.push('isMax')
  return errors
}
