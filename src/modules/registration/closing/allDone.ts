import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { currentPage } from '../wizard/currentPage'
import { stillAsked } from '../wizard/stillAsked'
import type { Wizard } from '../wizard/useWizard'

/** The registration is over, and the introduction begins. */
export function allDone({ isMyChartEnabled, isSSOFlow, isVelmont, params }: Wizard): void {
  const { $featureFlags, appStorage, loginFactory, profileService } = Orvia.services
  if (params.showPrivacyPage) profileService.clearProfileCache()
  for (const key of ['privacyStep', 'termsOfServiceForm']) appStorage.remove(key)
  currentPage.remove()
  stillAsked.remove()

  if (isVelmont && isSSOFlow) loginFactory.patientPortalLogin(params.next, params.params)
  else void leaveFor('introduction', { isMyChartEnabled: isMyChartEnabled || undefined, next: params.next, params: params.next_param })
  Orvia.broadcast('isLoggedIn', true)
  void $featureFlags.fetchFeatureFlags()
}
