/*
 * Holds two preference switches, for sharing data with the client and for showing sensitive data,
 * and opens the opt-out dialog and the terms. `load` sets both switches from a profile. A toggle
 * tracks the click and hands the new value to its preference, whose callback sends it to the
 * server and then brings the cached profile in line, so that a later visit doesn't start from the
 * old choice.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { usePreference } from '@/core/sending/usePreference'
import { translateMarkup } from '@/core/texts/markup'

const { templateUrls, THEME_NAME: { BROOKHALE, LARKFIELD, ORVIA, VELMONT } } = OV_CONSTANTS
const { APP_PORTAL } = THEME_CONSTANTS

/** Switches for data sharing and sensitive data; the terms and policies. */
export function privacySettings(services: Services) {
  const { clinicalSummaryService, commonUtils, mixPanelService, modalService, profileService } = services

  const sharing = usePreference(
    async (isShared) => {
      await profileService.updateClientSharing(isShared)
      // Runs only once the update has succeeded. Its own failure is swallowed, as the choice
      // itself has been saved by then.
      profileService.refreshProfileCache().catch(() => {})
    },
    () => translateMarkup('An error occurred while updating your data sharing preferences. Please contact us at [[email]].'))

  const sensitiveData = usePreference(
    async (isShown) => {
      await profileService.updateMemberPreferences({ display_sensitive_data: isShown })
      // Updates the cached profile, or one that is still loading.
      profileService.getProfile().then((profile) => { profile.display_sensitive_data = isShown }, () => {})
      // The flag is the reverse of the switch: showing the data (true) sets it to false.
      clinicalSummaryService.setSensitiveDataHiddenBannerFlag(!isShown)
    },
    () => translateMarkup('An error occurred while updating your data permission preferences. Please contact us at [[email]].'))

  return {
    sharing, sensitiveData,
    explainsSharing: [BROOKHALE, VELMONT].includes(APP_PORTAL),

    load({ display_sensitive_data, is_data_shared_with_client }: MemberProfile) {
      sharing.load(!!is_data_shared_with_client)
      sensitiveData.load(!!display_sensitive_data)
    },
    toggleDataSharingWithClient(isShared: boolean) {
      mixPanelService.trackEvent(`Clicked ${Orvia.rootScope.appName} Toggle`)
      void sharing.change(isShared)
    },
    toggleDisplaySensitiveData(isShown: boolean) {
      mixPanelService.trackEvent('Clicked Display sensitive data Toggle')
      void sensitiveData.change(isShown)
    },
    showOptOutModal() {
      modalService.open({ templateUrl: templateUrls.optOutModal })
    },
    showTermsAndConditions(showTos: boolean, showPrivacy = false, showCookies = false, portal?: string) {
      // Cookies win over privacy, and privacy over the terms: `(true, true)` gives 'Privacy
      // Policy', and `(true)` alone 'Terms of Service'.
      const name = showCookies ? 'Cookie Policy' : showPrivacy ? 'Privacy Policy' : 'Terms of Service'
      if (isVelmont()) mixPanelService.trackEvent(`Clicked ${name}`)
      else mixPanelService.trackEvent('Settings', { viewed: name })
      const titles: Record<string, string> = {
        [ORVIA]: 'Orvia Terms of Service', [LARKFIELD]: 'Larkfield Terms of Service',
      }
      // A title is passed only for the two portals listed above; without a portal, or with another
      // one, that argument is undefined.
      commonUtils.showTermsAndConditions(
        showTos, showPrivacy, showCookies, portal, isVelmont() ? `${name} - ` : '', portal && titles[portal],
        portal === ORVIA ? 'orvia_terms_of_service' : undefined, undefined, isVelmont() ? [name] : undefined)
    },
  }
}
