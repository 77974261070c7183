import { OV_CONSTANTS } from '@/core/constants/first'
import { isSet, numberOnly } from './numberOnly'

type Bound = string | number
/** A string has to match the whole value. */
export type Pattern = RegExp | string

interface TextRules {
  type?: string
  required?: boolean
  minLength?: Bound
  maxLength?: Bound
  min?: Bound
  max?: Bound
  integer?: boolean
  regexPattern?: Pattern
  isNumberOnly?: boolean
  isDecimalAllowed?: boolean
  compareWith?: string
  mask?: string
}

const matches = (text: string, pattern: Pattern) =>
  new RegExp(typeof pattern === 'string' ? `^(?:${pattern})$` : pattern).test(text)

const EMAIL = new RegExp(OV_CONSTANTS.regexPatterns.email)
/** The browser checks URLs, but not e-mail addresses: it accepts "ada@gmail" and refuses "josé@…". */
function isMistyped(type: string, text: string) {
  if (type === 'email') return !EMAIL.test(text)
  const control = document.createElement('input')
  control.type = type
  control.value = text
  return control.validity.typeMismatch
}

export function textErrors(value: string | number | null | undefined, rules: TextRules): string[] {
  const { type, minLength, maxLength, min, max, regexPattern, compareWith, mask } = rules
  const text = String(value ?? '')
  if (!text) return [...(rules.required ? ['required'] : []), ...(compareWith ? ['compareTo'] : [])]

  const isNumber = type === 'number'
  const failing: Record<string, boolean | undefined> = {
    minlength: isSet(minLength) && !isNumber && text.length < Number(minLength),
    maxlength: isSet(maxLength) && !isNumber && text.length > Number(maxLength),
    min: isNumber && isSet(min) && Number(value) < Number(min),
    max: isNumber && isSet(max) && Number(value) > Number(max),
    validInteger: rules.integer && !Number.isInteger(Number(text)),
    email: type === 'email' && isMistyped(type, text),
    url: type === 'url' && isMistyped(type, text),
    pattern: !!regexPattern && !matches(text, regexPattern),
    compareTo: !!compareWith && text !== compareWith,
    mask: !!mask && text.length < mask.length,
  }
  const numbers = rules.isNumberOnly ? numberOnly(text, { min, max, decimalAllowed: rules.isDecimalAllowed }) : []
  return [...Object.keys(failing).filter((key) => failing[key]), ...numbers]
}
