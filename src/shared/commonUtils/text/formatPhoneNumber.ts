/*
 * Strips all but the digits, then lets the shared pattern split them into three groups. A country
 * code isn't removed, so the eleven digits of "+12133734253" give null.
 */
import { OV_CONSTANTS } from '@/core/constants'

/** "(213) 373-4253", or "213-373-4253" without parentheses; nothing unless there are ten digits. */
export function formatPhoneNumber(phone: string | number | null | undefined, parentheses = true): string | null {
  const groups = new RegExp(OV_CONSTANTS.regexPatterns.formattedPhoneNumber)
    .exec(String(phone ?? '').replace(/\D/g, ''))
  if (!groups) return null
  const [, area, exchange, line] = groups
  return parentheses ? `(${area}) ${exchange}-${line}` : `${area}-${exchange}-${line}`
}
