import { keepSigns } from '@/core/texts/keepSigns'
import { reportAttack } from './reportAttack'

/** A name or another short text without any markup in it, for plain display. */
export function sanitizeInput<Value extends string | null | undefined>(value: Value): Value {
  if (!value?.includes('<')) return value
  const { body } = new DOMParser().parseFromString(`<body>${keepSigns(value)}`, 'text/html')
  const found = [...body.querySelectorAll('*')]
  if (!found.length) return value
  reportAttack(found.map(({ textContent, attributes }) => textContent || [...attributes].map((one) => one.value).join(' ')))
  for (const element of body.querySelectorAll('script, style, template')) element.remove()
  return body.textContent as Value
}
