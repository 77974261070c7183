/*
 * Gathers the helpers needed up to sign-in in one object and registers it as the service
 * `commonUtils`. Code elsewhere can then reach them through `Orvia.services`, as `changeLanguage`
 * does to open the error dialog, without importing their files. The folder `language` is spread
 * into the object, so whatever its index exports becomes a helper, too. The helpers for later are
 * imported only as a type, which vanishes when the code is built, so this import doesn't load them
 * with the sign-in page.
 */
import { Orvia } from '@/core/orvia'
import { decodeParams, encodeParams } from '@/core/wayBack'
import { updateMixpanelText } from './analytics/updateMixpanelText'
import { publish, subscribe, unsubscribe } from './bus/messageBus'
import { isDemo } from './device/demo'
import { getCurrentTheme } from './device/getCurrentTheme'
import { hideCookieBanner } from './device/hideCookieBanner'
import { iOSVersion } from './device/iOSVersion'
import { isABlackListedIosVersion } from './device/isABlackListedIosVersion'
import { isMobileOrTabletDevice } from './device/isMobileOrTabletDevice'
import { isMobileView } from './device/isMobileView'
import { isSupportsTouch } from './device/isSupportsTouch'
import { openNotificationTouchIDModal } from './dialogs/biometrics/openNotificationTouchIDModal'
import { openToggleTouchIdModal } from './dialogs/biometrics/openToggleTouchIdModal'
import { openTouchIdTermAndConditionModal } from './dialogs/biometrics/openTouchIdTermAndConditionModal'
import { showTermsAndConditions } from './dialogs/documents/showTermsAndConditions'
import { openApiFailureModal } from './dialogs/failures/openApiFailureModal'
import { openCaptchaModal } from './dialogs/failures/openCaptchaModal'
import { openErrorModal } from './dialogs/failures/openErrorModal'
import { openNoConnectionModal } from './dialogs/failures/openNoConnectionModal'
import { throttleModal } from './dialogs/failures/throttleModal'
import { genericInfoModal } from './dialogs/general/genericInfoModal'
import { openNavigationModal } from './dialogs/general/openNavigationModal'
import { broadcastWaitingToasterEvents } from './dialogs/queue/toasterQueue'
import { captureException, isLocalServer } from './errors/captureException'
import { emptyHttpCache } from './errors/emptyHttpCache'
import { getExpectedExceptionStatusCodes } from './errors/expectedStatuses'
import { isUserOnline } from './errors/isUserOnline'
import * as language from './language'
import type { later } from './later'
import { getUserRelation } from './member/getUserRelation'
import { updateNotificationTodoCount } from './member/updateNotificationTodoCount'
import { checkPrivacyPolicyAcceptance, getNextOnboardingStateConfig } from './navigation/onboarding'
import { getQueryStringParams } from './navigation/queryString'
import { isDashboard } from './navigation/screens'
import { getTranslatedTitle } from './titles/getTranslatedTitle'

/** The helper catalogue, a file for each function. Listed here is what sign-in needs; `later.ts` adds the rest after sign-in. */
export const commonUtils = {
  // Navigation
  encodeParams, decodeParams, checkPrivacyPolicyAcceptance, getNextOnboardingStateConfig, getQueryStringParams, isDashboard,

  // The member, languages and titles
  getUserRelation, updateNotificationTodoCount, ...language, getTranslatedTitle, updateMixpanelText,

  // The device
  isDemo, getCurrentTheme, hideCookieBanner, iOSVersion, isABlackListedIosVersion, isMobileOrTabletDevice, isMobileView,
  isSupportsTouch,

  // Dialogs
  genericInfoModal, openNavigationModal, showTermsAndConditions, broadcastWaitingToasterEvents,
  openApiFailureModal, openCaptchaModal, openErrorModal, openNoConnectionModal, throttleModal,
  openNotificationTouchIDModal, openToggleTouchIdModal, openTouchIdTermAndConditionModal,

  // Failures
  captureException, isLocalServer, getExpectedExceptionStatusCodes, isUserOnline, emptyHttpCache,

  // Messages between the app and views from outside packages
  publish, subscribe, unsubscribe,
}

declare module '@/core/orvia' {
  // The type promises both groups of helpers from the start. A call to one from `later` therefore
  // compiles anywhere, but before that group has been added, the helper is `undefined`. Code that
  // runs before sign-in has to keep to the list above.
  interface Services { commonUtils: typeof commonUtils & typeof later }
}
// The cast is needed because the object lacks the later helpers at this point. The function
// returns the one shared object, not a copy, so helpers added to `commonUtils` afterwards are also
// there for code that already holds the service.
Orvia.service('commonUtils', () => commonUtils as typeof commonUtils & typeof later)
