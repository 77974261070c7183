import { configConstant } from '@/core/environment'
import { loadPageAnew, needsNewPage } from '@/core/loading/lostFile'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { getCurrentOrProposedLanguage, useLanguage } from '@/core/texts/texts'
import { CHOSEN_LANGUAGE, translationStorage } from '@/core/texts/translationStorage'
import { getClientLanguageCode } from './getClientLanguageCode'

/** The one way to switch the language. When its texts don't arrive, everything stays as it is, and members hear why. */
export async function changeLanguage(languageCode: string, reload = false): Promise<void> {
  const { rootScope, services: { appStorage, commonUtils, dynamicSettingsService } } = Orvia
  const code = getClientLanguageCode(languageCode)
  try { await useLanguage(code) } catch (error) {
    // A new release has taken them away, and the page starts in the chosen language. The way back to the member's own, behind
    // terms in another one, isn't worth that. On the phone it would sign out.
    const isWorthIt = code !== rootScope.currentLangCode && !configConstant.IS_MOBILE
    if (isWorthIt && await needsNewPage(error)) return void await loadPageAnew(() => translationStorage.put(CHOSEN_LANGUAGE, code))
    return commonUtils.openErrorModal(!navigator.onLine, navigator.onLine)
  }
  if (getCurrentOrProposedLanguage() !== code) return

  rootScope.currentLangCode = code
  // What the client calls journeys and challenges comes in the new language.
  dynamicSettingsService.clearClientFeaturesCache()
  Orvia.broadcast('languageChanged', code)
  translationStorage.put(CHOSEN_LANGUAGE, code)
  if (appStorage.get('auth_token')) dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => {})
  if (reload) void router.stateService.reload()
}
