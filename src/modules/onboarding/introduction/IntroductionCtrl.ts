import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

const { INTRO_COMPLETED, NOT_STARTED } = OV_CONSTANTS.ONBOARDING_STEPS

/** Greets a new member. */
export function IntroductionCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, dynamicSettingsService, myChartUtils, onboardingService } = services
  const vm = reactive({
    first_name: appStorage.get<UserInfo>('user_info')?.first_name ?? '',
    startEvent: isVelmont() ? 'Clicked Let\'s Get Started' : 'Onboarding - Get Started Post Registration',
    ajaxLoading: false,
    getStarted,
  })

  async function getStarted() {
    if (onboardingService.getCompletedOnboardingStep() === NOT_STARTED) {
      vm.ajaxLoading = true
      await onboardingService.updateOnboardingStep(INTRO_COMPLETED).catch(() => {})
      vm.ajaxLoading = false
    }
    void commonUtils.goToState('onboarding_todo_list', { ...params }, 'introduction', { ...params })
  }

  /** Clients with a patient portal offer it now or among the to-dos. */
  async function offerPatientPortal() {
    const portal = localStorage.getItem('MYCHART_URL')
    if (!params.isMyChartEnabled || !portal) return
    const { mychart_settings } = await dynamicSettingsService.memberDynamicSettings()
    if (!mychart_settings?.enable_mychart_modal_at_todo) await myChartUtils.openConnectMychartModal(undefined, portal)
  }

  if (isVelmont()) commonUtils.updateMixpanelText('Welcome Page', 'Account Creation')
  offerPatientPortal().catch(() => {})
  return vm
}
export type IntroductionCtrl = ReturnType<typeof IntroductionCtrl>
