import { configConstant } from '@/core/environment'
import { loadPageAnew, needsNewPage } from '@/core/loading/lostFile'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { getCurrentOrProposedLanguage, useLanguage } from '@/core/texts/texts'
import { CHOSEN_LANGUAGE, translationStorage } from '@/core/texts/translationStorage'
import { getClientLanguageCode } from './getClientLanguageCode'

/** Switches the language. If its texts fail to load, nothing changes, and an error shows. */
export async function changeLanguage(languageCode: string, reload = false): Promise<void> {
  const { rootScope, services: { appStorage, commonUtils, dynamicSettingsService } } = Orvia
  const code = getClientLanguageCode(languageCode)
  try { await useLanguage(code) } catch (error) {
    // A new release may have removed these texts, so reload the app in the chosen language. Not when only returning
    // to the member's own language after documents in another one, nor on the phone, where a reload signs out.
    const isWorthIt = code !== rootScope.currentLangCode && !configConstant.IS_MOBILE
    if (isWorthIt && await needsNewPage(error)) return void await loadPageAnew(() => translationStorage.put(CHOSEN_LANGUAGE, code))
    return commonUtils.openErrorModal(!navigator.onLine, navigator.onLine)
  }
  if (getCurrentOrProposedLanguage() !== code) return

  rootScope.currentLangCode = code
  // The client's names for journeys and challenges have to come in the new language.
  dynamicSettingsService.clearClientFeaturesCache()
  Orvia.broadcast('languageChanged', code)
  translationStorage.put(CHOSEN_LANGUAGE, code)
  if (appStorage.get('auth_token')) dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => {})
  if (reload) void router.stateService.reload()
}
