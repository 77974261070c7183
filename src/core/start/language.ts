import { Orvia } from '../orvia'
import { getCurrentOrProposedLanguage, isSupported, useLanguage } from '../texts/texts'
import { CHOSEN_LANGUAGE, translationStorage } from '../texts/translationStorage'

/** Starts the app in the member's language, in the edition's own variant. */
export async function startLanguage() {
  const { rootScope, services: { commonUtils } } = Orvia
  const stored = translationStorage.get(CHOSEN_LANGUAGE)?.split('-')[0]
  const code = commonUtils.getClientLanguageCode(isSupported(stored) ? stored : undefined)
  rootScope.currentLangCode = code
  translationStorage.put(CHOSEN_LANGUAGE, code)
  // If the language's texts don't load, the app speaks English.
  await useLanguage(code).catch(commonUtils.captureException)
  follow(getCurrentOrProposedLanguage())
  Orvia.listen('languageChanged', follow)
}

/** Tells views of outside packages the language, as they have texts of their own. */
function follow(code: string) {
  const { rootScope, services: { commonUtils } } = Orvia
  rootScope.CURRENT_LANGUAGE = code
  const [language, edition] = code.split('-')
  commonUtils.publish('language', { language, edition })
}
