import { Orvia } from '@/core/orvia'
import { decodeParams, encodeParams } from '@/core/wayBack'
import { checkForReferrer } from './analytics/checkForReferrer'
import { updateMixpanelText } from './analytics/updateMixpanelText'
import { publish, subscribe, unsubscribe } from './bus/messageBus'
import * as device from './device'
import * as dialogs from './dialogs'
import { captureException, isLocalServer } from './errors/captureException'
import { emptyHttpCache } from './errors/emptyHttpCache'
import { getExpectedExceptionStatusCodes } from './errors/expectedStatuses'
import { isUserOnline } from './errors/isUserOnline'
import { sanitizeInput } from './errors/sanitizeInput'
import { sanitizeObject } from './errors/sanitizeObject'
import * as language from './language'
import * as member from './member'
import { checkPrivacyPolicyAcceptance, getNextOnboardingStateConfig } from './navigation/onboarding'
import { getHostName, getQueryStringParams } from './navigation/queryString'
import {
  detectRefresh, getTargetStateForLegalDocsRedirection, guestSignUp, isDashboard, isMenuRestrictedPage, scrollToId,
} from './navigation/screens'
import { waitAndGo } from './navigation/waitAndGo'
import {
  completeTask, doubleBackToState, findFinalSuccessState, findParam, goBackToState, goToState, isBack, prepareInternalURL,
  prepareWebappSiteURL,
} from './navigation/wayBack'
import type { later } from './later'
import { getFromStateTitle } from './titles/getFromStateTitle'
import { getTranslatedTitle } from './titles/getTranslatedTitle'

/** The helper catalogue: every helper by its name, grouped by topic. Each lives in a file of its own. */
export const commonUtils = {
  // Getting from screen to screen
  encodeParams, decodeParams, isBack, findParam, findFinalSuccessState,
  goToState, goBackToState, doubleBackToState,
  completeTask, prepareInternalURL, prepareWebappSiteURL,
  checkPrivacyPolicyAcceptance, getNextOnboardingStateConfig,
  getHostName, getQueryStringParams,
  detectRefresh, getTargetStateForLegalDocsRedirection, guestSignUp, isDashboard, isMenuRestrictedPage, scrollToId,
  waitAndGo,

  // The member who is acted for, and their client
  ...member,

  // Languages and titles
  ...language, getTranslatedTitle, getFromStateTitle,

  // The device, the page and what surrounds them
  ...device,

  // Dialogs that any screen opens
  ...dialogs,

  // Analytics
  checkForReferrer, updateMixpanelText,

  // Errors, and what the server and other members send
  captureException, isLocalServer, getExpectedExceptionStatusCodes, isUserOnline, emptyHttpCache,
  sanitizeInput, sanitizeObject,

  // Messages between the app and views from outside packages
  publish, subscribe, unsubscribe,
}

declare module '@/core/orvia' {
  interface Services { commonUtils: typeof commonUtils & typeof later }
}
Orvia.service('commonUtils', () => commonUtils as typeof commonUtils & typeof later)
