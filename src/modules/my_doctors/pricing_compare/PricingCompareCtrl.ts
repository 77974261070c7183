import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { readWayBack } from '@/core/wayBack'

export function PricingCompareCtrl({ appStorage, commonUtils, profileService }: Services) {
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('procedure_price_compare'),
    isBack: !!readWayBack().back,
    directPathLink: OV_CONSTANTS.DIRECT_PATH_LINK,
    /** The number to call about prices. Some members have none. */
    pcoNumber: appStorage.get<UserInfo>('user_info')?.pco_number ?? undefined,
  })
  // After sign-in by a link to this page, the stored user may lack the number.
  profileService.getProfile().then(({ pco_number }) => { vm.pcoNumber = pco_number ?? undefined }, () => {})
  return vm
}
export type PricingCompareCtrl = ReturnType<typeof PricingCompareCtrl>
