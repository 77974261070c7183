import { Orvia } from '@/core/orvia'
import { captureException, isLocalServer } from './errors/captureException'
import { getExpectedExceptionStatusCodes } from './errors/expectedStatuses'
import { decodeParams, encodeParams, findFinalSuccessState, findParam, isBack } from './navigation/backParams'
import { doubleBackToState, goBackToState } from './navigation/goBackToState'
import { goToState, withBackRecord } from './navigation/goToState'
import { completeTask, prepareInternalURL, prepareWebappSiteURL } from './navigation/internalUrl'
import { checkPrivacyPolicyAcceptance, getNextOnboardingStateConfig } from './navigation/onboarding'
import { getHostName, getQueryStringParams } from './navigation/queryString'
import {
  detectRefresh, getTargetStateForLegalDocsRedirection, guestSignUp, isDashboard, isMenuRestrictedPage, scrollToId,
} from './navigation/screens'
import { waitAndGo } from './navigation/waitAndGo'

/** The helper catalogue: every helper by its name, grouped by topic. Each lives in a file of its own. */
export const commonUtils = {
  // Getting from screen to screen
  encodeParams, decodeParams, isBack, findParam, findFinalSuccessState,
  goToState, withBackRecord, goBackToState, doubleBackToState,
  completeTask, prepareInternalURL, prepareWebappSiteURL,
  checkPrivacyPolicyAcceptance, getNextOnboardingStateConfig,
  getHostName, getQueryStringParams,
  detectRefresh, getTargetStateForLegalDocsRedirection, guestSignUp, isDashboard, isMenuRestrictedPage, scrollToId,
  waitAndGo,

  // TODO replaced by their topics
  getUserRelation: (): string => 'self',
  openApiFailureModal: (): { result: Promise<unknown> } => ({ result: Promise.resolve() }),
  updateMixpanelText: (_page?: string, _section?: string): void => {},
  changeLanguage: async (_code: string, _reload = false): Promise<void> => {},
  getClientLanguageCode: (code = 'en'): string => code,
  isMobileView: (): boolean => window.innerWidth < 960,
  getTranslatedTitle: (state: string): string => state,

  // Errors
  captureException, isLocalServer, getExpectedExceptionStatusCodes,
}

declare module '@/core/orvia' {
  interface Services { commonUtils: typeof commonUtils }
}
Orvia.service('commonUtils', () => commonUtils)
