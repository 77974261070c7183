import { keepSigns } from '@/core/texts/keepSigns'
import { reportAttack } from './reportAttack'

/** Event handlers such as `onclick=`, which browsers run even in unknown tags. */
const HANDLER = /[\s/]on\w+\s*=/i

/** Removes all markup from a name or another short text, for plain display. */
export function sanitizeInput<Value extends string | null | undefined>(value: Value): Value {
  if (!value?.includes('<')) return value
  const { body } = new DOMParser().parseFromString(`<body>${HANDLER.test(value) ? value : keepSigns(value)}`, 'text/html')
  const found = [...body.querySelectorAll('*')]
  if (!found.length) return value
  reportAttack(found.map(({ textContent, attributes }) => textContent || [...attributes].map((one) => one.value).join(' ')))
  for (const element of body.querySelectorAll('script, style, template')) element.remove()
  // What was written as "&lt;" may be markup now, so check the text again.
  return sanitizeInput(body.textContent as Value)
}
