import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { readWayBack } from '@/core/wayBack'

/** Leads to the client's service for prices of procedures. */
export function PricingCompareCtrl({ appStorage, commonUtils, profileService }: Services) {
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('procedure_price_compare'),
    isBack: !!readWayBack().back,
    directPathLink: OV_CONSTANTS.DIRECT_PATH_LINK,
    /** The line of the member's own plan. */
    pcoNumber: appStorage.get<UserInfo>('user_info')?.pco_number ?? undefined,
  })
  // Whoever signs in by a link to this page is here before their profile.
  profileService.getProfile().then(({ pco_number }) => { vm.pcoNumber = pco_number ?? undefined }, () => {})
  return vm
}
export type PricingCompareCtrl = ReturnType<typeof PricingCompareCtrl>
