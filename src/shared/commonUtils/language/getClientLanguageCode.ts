import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'

const { PENDRA_LANGUAGE_CONVERSION_MAP, PENDRA_PORTAL, THEME_NAME, VELMONT_LANGUAGE_CONVERSION_MAP } = OV_CONSTANTS
const VARIANTS: Record<string, Record<string, string> | undefined> = {
  [PENDRA_PORTAL]: PENDRA_LANGUAGE_CONVERSION_MAP, [THEME_NAME.VELMONT]: VELMONT_LANGUAGE_CONVERSION_MAP,
}

/** The edition's own variant of a language, where it has one. */
export const getClientLanguageCode = (code = 'en'): string => VARIANTS[THEME_CONSTANTS.APP_PORTAL]?.[code] ?? code
