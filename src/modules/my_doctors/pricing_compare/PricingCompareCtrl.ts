import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { readWayBack } from '@/core/wayBack'

/** Leads to the client's service for prices of procedures. */
export const PricingCompareCtrl = ({ appStorage, commonUtils }: Services) => ({
  title: commonUtils.getTranslatedTitle('procedure_price_compare'),
  isBack: !!readWayBack().back,
  directPathLink: OV_CONSTANTS.DIRECT_PATH_LINK,
  /** The line of the member's own plan. */
  pcoNumber: appStorage.get<UserInfo>('user_info')?.pco_number,
})
export type PricingCompareCtrl = ReturnType<typeof PricingCompareCtrl>
