import { OV_CONSTANTS } from '@/core/constants/first'
import { getCurrentLanguageCode } from './getCurrentLanguageCode'

/** "English" or "Spanish". */
export const getCurrentLanguage = (): string => OV_CONSTANTS.LANGUAGE_CODE_TO_LANGUAGE_MAP[getCurrentLanguageCode()]
