import type { Transition } from '@uirouter/core'
import { OV_CONSTANTS } from '../constants'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import { plainParams, routeOf, router } from '../router'
import type { RouteParams, RouteState } from '../routes'

/** What follows a finished change: titles, page events and what the header shows. */
function pageChanged(transition: Transition) {
  const { rootScope, services: { appStorage, commonUtils, mixPanelService, webAnalytics } } = Orvia
  const toState = routeOf(transition.to())
  const fromState = routeOf(transition.from())
  const toParams = plainParams(transition.params('to'))

  commonUtils.updateMixpanelText(toState.pageName, toState.sectionName)
  rootScope.latestStateParams = { toState, toParams, fromState }
  if (rootScope.isAppFreezeModalOpened) return

  const isLegal = (name: string) => OV_CONSTANTS.LEGAL_DOC_ROUTES.includes(name)
  if (isLegal(fromState.name) && !isLegal(toState.name)) {
    rootScope.notReloadLegalDocs = false
    void commonUtils.changeLanguage(rootScope.currentLangCode!, true)
  }
  window.scrollTo(0, 0)
  if (THEME_CONSTANTS.APP_PORTAL !== 'velmont' && toState.name !== fromState.name) {
    mixPanelService.trackPageLoad(toState, toParams)
  }
  rootScope.pageTitle = commonUtils.getTranslatedTitle(toState.name)
  rootScope.fromState = fromState
  rootScope.currentState = toState
  webAnalytics.pageView(toState.url)

  const inOnboarding = OV_CONSTANTS.ONBOARDING_FLOW_STATES_FOR_EVERY_USER.includes(toState.name) && !!toParams.onboardingFlow
  rootScope.showMobileLogoHeader = !!appStorage.get('auth_token') && !inOnboarding
    && !OV_CONSTANTS.STATE_WITHOUT_MOBILE_LOGO_HEADER.includes(toState.name)
  rootScope.showMobileHeaderProfile = !commonUtils.isDashboard(toState.name)
}

export const installPageChanged = () => router.transitionService.onSuccess({}, pageChanged)

declare module '../orvia' {
  interface RootScope {
    latestStateParams?: { toState: RouteState, toParams: RouteParams, fromState: RouteState }
    pageTitle?: string
    fromState?: RouteState
    currentState?: RouteState
    showMobileLogoHeader?: boolean
    showMobileHeaderProfile?: boolean
  }
}
