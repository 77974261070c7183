/*
 * Opens the dialog for legal documents and gathers the positional arguments into one `documents`
 * object for its controller. Called without arguments, it asks for the terms and the privacy
 * policy but not the cookies, with the portal of the current edition.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'

/**
 * The shape that the dialog receives. `satisfies` below checks the object against it, so a renamed
 * or missing required field fails at compile time.
 */
export interface LegalDocuments {
  showTermsOfService: boolean
  showPrivacyPolicy: boolean
  showCookies: boolean
  appPortal: string
  mixPanelParentEvent: string
  titleOverride?: string
  contentKeyOverride?: string
  scrollToId?: string
  /** Without `analyticsParts` nothing is tracked. */
  analyticsParts?: string[]
}

/** The edition's legal documents, to read, print or send by e-mail. */
export function showTermsAndConditions(
  showTermsOfService = true, showPrivacyPolicy = true, showCookies = false, appPortal = THEME_CONSTANTS.APP_PORTAL,
  mixPanelParentEvent = 'Onboarding - ', titleOverride?: string, contentKeyOverride?: string, scrollToId?: string,
  analyticsParts?: string[],
): void {
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.termsOfServicesModal, controller: 'TermsOfServiceModalCtrl',
    resolve: {
      documents: {
        showTermsOfService, showPrivacyPolicy, showCookies, appPortal, mixPanelParentEvent, titleOverride,
        contentKeyOverride, scrollToId, analyticsParts,
      } satisfies LegalDocuments,
    },
  })
}
