export { getNextOnboardingStateConfig, checkPrivacyPolicyAcceptance } from './onboarding'
export { getHostName, getQueryStringParams } from './queryString'
export {
  detectRefresh, getTargetStateForLegalDocsRedirection, guestSignUp, isDashboard, isMenuRestrictedPage, scrollToId,
} from './screens'
export { waitAndGo } from './waitAndGo'
export {
  completeTask, doubleBackToState, findFinalSuccessState, findParam, goBackToState, goToState, isBack, prepareInternalURL,
  prepareWebappSiteURL,
} from './wayBack'
