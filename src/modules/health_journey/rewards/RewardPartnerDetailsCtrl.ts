/*
 * Loads one reward partner, names the page after it and leads on to the partner's rewards or back
 * to the list.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'

export function RewardPartnerDetailsCtrl({ rewardsService }: Services, { params }: ScreenInputs) {
  // `failure` is computed because the kind of error is known only after loading: a 404 says that
  // the partner doesn't exist, while any other error gives the general message with the contact
  // address.
  const vm = reactive({
    partner: loading(() => rewardsService.getRewardPartnerDetails(params.rewardPartnerId as number)),
    failure: computed((): string | Markup => (vm.partner.error as ApiError | undefined)?.status === OV_CONSTANTS.settings.NOT_FOUND
      ? translate('Oops! 404 Error! Reward Partner not found.')
      : translateMarkup('An error occurred while loading partner detail. Please contact us at [[email]].')),
    openReward: (rewardId: number) => void openPage('reward_details', { rewardId }),
    goBack: () => { void leadBack('rewards') },
  })
  // Runs before the partner is there and then gives no title. A partner without a name leaves just
  // the general words.
  titlePage(() => vm.partner.data && [translate('Reward Partner'), vm.partner.data.name].filter(Boolean).join(' - '))
  return vm
}
export type RewardPartnerDetailsCtrl = ReturnType<typeof RewardPartnerDetailsCtrl>
