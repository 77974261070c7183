interface NumberRules {
  min?: string | number
  max?: string | number
  /** Left out, every character but a digit is an error of its own: a sign or a point, too. */
  decimalAllowed?: boolean
}

const NUMBER = /^\s*[+-]?\d+(\.\d+)?\s*$/
/** The platform's limits may be null on one side. */
export const isSet = (bound?: string | number | null): bound is string | number => bound != null && bound !== ''

/** What is wrong with a text that should be a number. */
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
