/*
 * Adds one link to the head, then starts three effects that Vue runs again when reactive values
 * they read change. The start values must be set before, as `IS_MOBILE` and `appLink` are read
 * just once for the link.
 */
import { watchEffect } from 'vue'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import { shownLanguage } from '../texts/texts'

/** Keeps what stands outside the app's own element in step: the page's language, title, links and root classes. */
export function keepPageInStep() {
  const { rootScope } = Orvia
  const root = document.documentElement
  if (!rootScope.IS_MOBILE) {
    document.head.append(Object.assign(document.createElement('link'), { rel: 'alternate', href: rootScope.appLink }))
  }
  watchEffect(() => { root.lang = shownLanguage().split('-')[0]! })
  watchEffect(() => {
    // Empty parts take their separator with them: "Labs" without a company gives "Labs", not "Labs
    // | ".
    document.title = [rootScope.pageTitle, rootScope.parentCompanyName].filter(Boolean).join(' | ') || THEME_CONSTANTS.APP_NAME
  })
  watchEffect(() => {
    const classes = {
      'toggle-left-bar': rootScope.toggle,
      'native-app': rootScope.IS_MOBILE,
      '-ios': rootScope.isApplePlatform,
      'kinfold-custom': !!rootScope.currentUserRelation && rootScope.currentUserRelation !== 'self',
      'has-tabs': rootScope.HAS_TABS,
    }
    // `toggle` with undefined as its second argument would flip the class instead of removing it,
    // hence `!!on`.
    for (const [name, on] of Object.entries(classes)) root.classList.toggle(name, !!on)
  })
}
