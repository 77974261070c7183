import { ApiError } from './client'

/** Names under which the platform puts what concerns no single field. */
const GENERAL = ['non_field_errors', 'detail', 'error', 'api_error']

/** The first text, however deep the platform has wrapped it. */
function firstText(value: unknown): string | undefined {
  if (typeof value === 'string') return value || undefined
  if (!value || typeof value !== 'object') return undefined
  for (const part of Object.values(value)) {
    const text = firstText(part)
    if (text) return text
  }
}

/** What the server says of a refused request, a text for each field. What concerns none of them stands under "". */
export const refusalsOf = (error: unknown): Record<string, string> =>
  error instanceof ApiError && error.status === 400 ? textsOf(error) : {}

/** What concerns that field, or none. The systems behind the platform refuse with statuses of their own. */
export const refusalOf = (error: unknown, field = ''): string | undefined =>
  error instanceof ApiError ? textsOf(error)[field] : undefined

/** Whatever the status. A page from a proxy says nothing to members, nor does what a server writes about its own faults. */
export function textsOf({ response, status }: ApiError): Record<string, string> {
  const body = response.data as { data?: unknown } | undefined
  const isFault = status >= 500
  if (typeof body === 'string' && (isFault || /^\s*</.test(body))) return {}
  const refusals = body?.data ?? body
  const byField = refusals && typeof refusals === 'object' && !Array.isArray(refusals) ? refusals : { '': refusals }
  const texts: Record<string, string> = {}
  for (const [name, value] of Object.entries(byField)) {
    if (isFault && name === 'detail') continue
    const text = firstText(value)
    const field = GENERAL.includes(name) ? '' : name
    if (text) texts[field] ??= text
  }
  return texts
}
