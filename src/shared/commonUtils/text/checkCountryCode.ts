import { OV_CONSTANTS } from '@/core/constants'

export const checkCountryCode = (phone: unknown): boolean =>
  new RegExp(OV_CONSTANTS.regexPatterns.phoneCountryCode.pattern).test(String(phone))
