import { ApiError } from './client'

/** Names that the platform gives to errors of no single field. */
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

/** The server's texts about a refused request, by field. Those about no single field are under "". */
export const refusalsOf = (error: unknown): Record<string, string> =>
  error instanceof ApiError && error.status === 400 ? textsOf(error) : {}

/**
 * The server's text about `field`, by default the one about no single field.
 * Any status counts: systems behind the platform don't always refuse with 400.
 */
export const refusalOf = (error: unknown, field = ''): string | undefined =>
  error instanceof ApiError ? textsOf(error)[field] : undefined

/** Texts by field, whatever the status. HTML pages from a proxy and details of server errors are left out: they tell members nothing. */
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
