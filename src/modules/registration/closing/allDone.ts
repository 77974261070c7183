import { Orvia } from '@/core/orvia'
import type { Wizard } from '../wizard/useWizard'

/** The registration is over, and the introduction begins. */
export function allDone({ isMyChartEnabled, isSSOFlow, isVelmont, params }: Wizard): void {
  const { $featureFlags, appStorage, commonUtils, loginFactory, profileService } = Orvia.services
  if (params.showPrivacyPage) profileService.clearProfileCache()
  for (const key of ['privacyStep', 'termsOfServiceForm']) appStorage.remove(key)
  localStorage.removeItem('currPageId')

  if (isVelmont && isSSOFlow) loginFactory.patientPortalLogin(params.next, params.params)
  else {
    void commonUtils.goToState(
      'introduction', { isMyChartEnabled: isMyChartEnabled || undefined, params: params.next_param }, 'onboarding', params, {},
      false, true)
  }
  Orvia.broadcast('isLoggedIn', true)
  void $featureFlags.fetchFeatureFlags()
}
