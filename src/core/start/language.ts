import { Orvia } from '../orvia'
import { useLanguage } from '../texts/texts'
import { CHOSEN_LANGUAGE, translationStorage } from '../texts/translationStorage'

/** The member's language in the edition's own variant. */
export async function startLanguage() {
  const { rootScope, services: { commonUtils } } = Orvia
  const stored = translationStorage.get(CHOSEN_LANGUAGE)?.split('-')[0]
  const code = commonUtils.getClientLanguageCode(stored)
  rootScope.currentLangCode = code
  translationStorage.put(CHOSEN_LANGUAGE, code)
  await useLanguage(code)
  rootScope.CURRENT_LANGUAGE = code
  Orvia.listen('languageChanged', (language) => { rootScope.CURRENT_LANGUAGE = language })
}
