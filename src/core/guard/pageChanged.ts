import type { Transition } from '@uirouter/core'
import { watch } from 'vue'
import { OV_CONSTANTS } from '../constants/first'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import { plainParams, routeOf, router } from '../router'
import type { RouteParams, RouteState } from '../routes'
import { shownLanguage } from '../texts/texts'

let title: string
const showTitle = (state: string) => {
  Orvia.rootScope.pageTitle = title = Orvia.services.commonUtils.getTranslatedTitle(state)
}

function pageChanged(transition: Transition) {
  const { rootScope, services: { appStorage, commonUtils, mixPanelService, webAnalytics } } = Orvia
  const toState = routeOf(transition.to())
  const fromState = routeOf(transition.from())
  const toParams = plainParams(transition.params('to'))

  rootScope.latestStateParams = { toState, toParams, fromState }
  // Ignore changes of the address alone, by `noteInAddress`. Going back from a
  // child state to its parent enters no state either, but is a change of page.
  if (!transition.entering().length && toState.name === fromState.name) return
  const isFrozen = rootScope.isAppFreezeModalOpened
  // While the app is frozen, only a page's own `pageName` for analytics is updated.
  if (toState.pageName || !isFrozen) commonUtils.updateMixpanelText(toState.pageName, toState.sectionName)
  if (isFrozen) return

  window.scrollTo(0, 0)
  if (THEME_CONSTANTS.APP_PORTAL !== 'velmont' && toState.name !== fromState.name) {
    mixPanelService.trackPageLoad(toState, toParams)
  }
  showTitle(toState.name)
  rootScope.headerTitle = undefined
  rootScope.fromState = fromState
  rootScope.currentState = toState
  webAnalytics.pageView(toState.url)

  const inOnboarding = OV_CONSTANTS.ONBOARDING_FLOW_STATES_FOR_EVERY_USER.includes(toState.name) && !!toParams.onboardingFlow
  rootScope.showMobileLogoHeader = !!appStorage.get('auth_token') && !inOnboarding
    && !OV_CONSTANTS.STATE_WITHOUT_MOBILE_LOGO_HEADER.includes(toState.name)
  rootScope.showMobileHeaderProfile = !commonUtils.isDashboard(toState.name)
}

export function installPageChanged() {
  router.transitionService.onSuccess({}, pageChanged)
  watch(shownLanguage, () => {
    const { currentState, pageTitle } = Orvia.rootScope
    // A title that the screen has set itself isn't translated here.
    if (currentState && pageTitle === title) showTitle(currentState.name)
  })
}

declare module '../orvia' {
  interface RootScope {
    latestStateParams?: { toState: RouteState, toParams: RouteParams, fromState: RouteState }
    pageTitle?: string
    /** Title in the phone's header, if it differs from that of the browser tab. */
    headerTitle?: string
    fromState?: RouteState
    currentState?: RouteState
    showMobileLogoHeader?: boolean
    showMobileHeaderProfile?: boolean
  }
}
