import { Orvia } from '../orvia'
import { inBrowser } from '../storage/stored'

export const CHOSEN_LANGUAGE = 'APP_LANG'
/** Key of the language that the texts are in. The overload page, which loads nothing of the app, reads it too. */
export const SHOWN_LANGUAGE = 'NG_TRANSLATE_LANG_KEY'

/** Stores a language on the device, and requests the platform's answers in it. */
export const translationStorage = {
  get: (key: string) => inBrowser<string>(key, 'device').get(),

  put(key: string, language: string) {
    inBrowser<string>(key, 'device').set(language)
    Orvia.services.Divurodarez.setDefaultHeaders({ 'Accept-Language': language })
  },
}
