import { Orvia } from '../orvia'
import { startTexts } from '../texts/texts'

/** The member's language in the edition's own variant. */
export async function startLanguage() {
  const { rootScope, services: { commonUtils } } = Orvia
  const stored = localStorage.getItem('APP_LANG')?.split('-')[0]
  const code = commonUtils.getClientLanguageCode(stored ?? undefined)
  rootScope.currentLangCode = code
  localStorage.setItem('APP_LANG', code)
  await startTexts(code)
  rootScope.CURRENT_LANGUAGE = code
  Orvia.listen('languageChanged', (language) => { rootScope.CURRENT_LANGUAGE = language })
}
