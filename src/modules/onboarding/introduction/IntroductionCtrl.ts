/*
 * Drives the welcome page of the onboarding. On opening, it may offer to connect the patient
 * portal, and its button leads on to the to-do list. The parameters for the page after the
 * onboarding are only handed through.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sendQuietly } from '@/core/sending/sending'
import { offeredPortal } from './offeredPortal'

const { INTRO_COMPLETED, NOT_STARTED } = OV_CONSTANTS.ONBOARDING_STEPS

export function IntroductionCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, dynamicSettingsService, myChartUtils, onboardingService } = services
  function getStarted() {
    // Only a member at the very start moves on, so returning to this page doesn't set a later step
    // back. The step is stored locally at once, and the page changes without waiting for the
    // request.
    if (onboardingService.getCompletedOnboardingStep() === NOT_STARTED) sendQuietly(onboardingService.updateOnboardingStep(INTRO_COMPLETED))
    void leaveFor('onboarding_todo_list', { next: params.next, params: params.params })
  }

  /** Offers the client's patient portal, unless it comes among the to-dos. */
  async function offerPatientPortal() {
    // The settings are only read if the portal is enabled and an address is stored.
    const portal = offeredPortal.get()
    if (!params.isMyChartEnabled || !portal) return
    const { mychart_settings } = await dynamicSettingsService.memberDynamicSettings()
    if (!mychart_settings?.enable_mychart_modal_at_todo) await myChartUtils.openConnectMychartModal(undefined, portal)
  }

  if (isVelmont()) commonUtils.updateMixpanelText('Welcome Page', 'Account Creation')
  // The offer is an extra: if the settings or the dialog fail, the page works without it.
  offerPatientPortal().catch(() => {})
  return {
    first_name: appStorage.get<UserInfo>('user_info')?.first_name ?? '',
    startEvent: isVelmont() ? 'Clicked Let\'s Get Started' : 'Onboarding - Get Started Post Registration',
    getStarted,
  }
}
export type IntroductionCtrl = ReturnType<typeof IntroductionCtrl>
