import { Orvia } from '../orvia'
import { inBrowser } from '../storage/stored'

/** The member's choice. */
export const CHOSEN_LANGUAGE = 'APP_LANG'
/** What the texts are in. The page for overload, which loads nothing of the app, reads it too. */
export const SHOWN_LANGUAGE = 'NG_TRANSLATE_LANG_KEY'

/** Keeps a language on the device. Answers of the platform follow it. */
export const translationStorage = {
  get: (key: string) => inBrowser<string>(key, 'device').get(),

  put(key: string, language: string) {
    inBrowser<string>(key, 'device').set(language)
    Orvia.services.Divurodarez.setDefaultHeaders({ 'Accept-Language': language })
  },
}
