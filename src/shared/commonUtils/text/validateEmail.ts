/*
 * Tests the text as it is, without trimming spaces around it first.
 */
import { OV_CONSTANTS } from '@/core/constants'

export const validateEmail = (text: string): boolean => new RegExp(OV_CONSTANTS.regexPatterns.email).test(text)
