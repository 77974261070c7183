import { OV_CONSTANTS } from '@/core/constants'

/** True when the text holds no web address. */
export const patternCheckURL = (text: string): boolean => !new RegExp(OV_CONSTANTS.regexPatterns.url).test(text)
