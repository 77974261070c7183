import { refusalsOf } from '@/core/rest/refusals'
import type { OvForm } from './useForm'

/** Puts what the server refused under its fields. The rest comes back, to stand above the form. */
export function showRefusals(form: OvForm, error: unknown): string | undefined {
  const rest: string[] = []
  for (const [name, text] of Object.entries(refusalsOf(error))) {
    if (form.fields[name]) form.setError(name, text)
    else rest.push(text)
  }
  return rest.join(' ') || undefined
}
