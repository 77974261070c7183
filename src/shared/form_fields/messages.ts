import { translate } from '@/core/texts/texts'
import type { Field } from '../forms/useField'

/** A screen's own message for one kind of error. */
interface FieldErrorMessage { type: string, text: string }
/** Messages by kind, or plain texts; `true` leaves all messages to the screen. */
export type ErrorObject = FieldErrorMessage[] | string[] | boolean

// Only the first message that applies is shown.
const MESSAGES: FieldErrorMessage[] = [
  { type: 'required', text: 'This is required.' },
  { type: 'minlength', text: 'Your field is too short.' },
  { type: 'min', text: 'Input should be greater than or equal to [[minValue]]' },
  { type: 'max', text: 'Input should be smaller than or equal to [[maxValue]]' },
  { type: 'validInteger', text: 'Input is not an integer.' },
  { type: 'email', text: 'Email is invalid.' },
  { type: 'number', text: 'This is not a number.' },
  { type: 'pattern', text: 'Invalid Input.' },
  { type: 'url', text: 'Invalid URL.' },
  { type: 'datetimelocal', text: 'Invalid date/time.' },
  { type: 'time', text: 'Invalid Time.' },
  { type: 'week', text: 'Invalid Week.' },
  { type: 'month', text: 'Invalid Month.' },
  { type: 'numberInvalid', text: 'This is not a number.' },
  { type: 'isNotNumber', text: 'This is not a number.' },
  { type: 'integer', text: 'Decimal values are not allowed.' },
  { type: 'phone', text: 'Invalid primary number.' },
  { type: 'compareTo', text: 'Passwords do not match.' },
  { type: 'isMin', text: 'Input should be greater than or equal to [[minValue]]' },
  { type: 'isMax', text: 'Input should be smaller than or equal to [[maxValue]]' },
]

export interface Limits { min?: string | number, max?: string | number, maxLength?: string | number }

export function fieldMessages(field: Field, own: ErrorObject | undefined, limits: Limits = {}): string[] {
  if (!field.told) return []
  if (field.refusal) return [field.refusal]
  if (Array.isArray(own) && typeof own[0] === 'string') return own as string[]
  if (own === true) return []

  const isActive = ({ type }: FieldErrorMessage) => field.errors.includes(type)
  if (own && own.length) return (own as FieldErrorMessage[]).filter(isActive).slice(0, 1).map(({ text }) => text)
  if (field.errors.includes('maxlength')) {
    return [`${translate('The text entered exceeds the maximum length of')} ${limits.maxLength}`]
  }
  return MESSAGES.filter(isActive).slice(0, 1)
    .map(({ text }) => translate(text, { minValue: limits.min, maxValue: limits.max }))
}
