/*
 * Tests the value as text, so null is tested as "null" instead of throwing.
 */
import { OV_CONSTANTS } from '@/core/constants'

export const checkCountryCode = (phone: unknown): boolean =>
  new RegExp(OV_CONSTANTS.regexPatterns.phoneCountryCode).test(String(phone))
