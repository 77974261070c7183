import { getCurrentOrProposedLanguage } from '@/core/texts/texts'

type LanguageCode = 'en' | 'es'

/** The language without its variant: "es" for "es-velmont", too. */
export const getCurrentLanguageCode = (): LanguageCode => getCurrentOrProposedLanguage().split('-')[0] as LanguageCode
