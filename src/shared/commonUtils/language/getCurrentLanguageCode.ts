import { getCurrentOrProposedLanguage } from '@/core/texts/texts'

type LanguageCode = 'en' | 'es'

/** "es" for "es-velmont" too: the code of the tables that exist once for each language. */
export const getCurrentLanguageCode = (): LanguageCode => getCurrentOrProposedLanguage().split('-')[0] as LanguageCode
