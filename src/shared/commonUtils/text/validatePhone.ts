/*
 * Builds a new pattern for each call, so no `lastIndex` carries over between texts.
 */
import { OV_CONSTANTS } from '@/core/constants'

export const validatePhone = (text: string): boolean =>
  new RegExp(OV_CONSTANTS.regexPatterns.phoneNumbers).test(text)
