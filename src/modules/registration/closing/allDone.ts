/*
 * Ends the registration: clears what was stored of its progress, sends the member on and announces
 * the sign-in. The steps run without waiting for the Touch ID setup or the feature flags, so a
 * failure there doesn't hold the member up.
 */
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { currentPage } from '../wizard/currentPage'
import { stillAsked } from '../wizard/stillAsked'
import type { Wizard } from '../wizard/useWizard'
import { enableTouchId } from './enableTouchId'
import { forgetReading } from './reading'

export function allDone(wizard: Wizard): void {
  const { isMyChartEnabled, isSSOFlow, isVelmont, params, wanted } = wizard
  const { $featureFlags, loginFactory, profileService } = Orvia.services
  // The opt-out page sets up Touch ID, too, but not everybody sees that page.
  void enableTouchId(wizard)
  if (params.showPrivacyPage) profileService.clearProfileCache()
  forgetReading()
  // Together with the reading progress above, this leaves no stored page or open question to
  // resume from.
  currentPage.remove()
  stillAsked.remove()

  if (isVelmont && isSSOFlow) loginFactory.patientPortalLogin(wanted.next, wanted.params)
  else void leaveFor('introduction', { isMyChartEnabled: isMyChartEnabled || undefined, next: params.next, params: params.next_param })
  Orvia.broadcast('isLoggedIn', true)
  void $featureFlags.fetchFeatureFlags()
}
