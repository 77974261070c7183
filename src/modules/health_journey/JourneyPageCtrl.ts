/*
 * Provides the journey page with its title, the permission for rewards and two ways to the rewards
 * screens, which pass on this page's name and parameters as the origin.
 */
import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'

export function JourneyPageCtrl({ commonUtils, dynamicSettingsService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    rewardPermission: undefined as boolean | undefined,
    journeyDetailName: undefined as string | undefined,
    rewardsList: () => commonUtils.goToState('rewards', {}, 'journey_detail', params),
    rewardTimeline: () => commonUtils.goToState('reward_timeline', {}, 'journey_detail', params),
  })

  // Both requests have to succeed: if either fails, the error is swallowed and both fields stay
  // undefined, without even the default title.
  Promise.all([dynamicSettingsService.memberDynamicSettings(), dynamicSettingsService.clientFeatures()])
    .then(([settings, features]) => {
      vm.rewardPermission = settings.member_permissions?.rewards_permission
      vm.journeyDetailName = features.journey_settings?.journey_detail_page_name || translate('My Health Journey')
    }, () => {})
  return vm
}
