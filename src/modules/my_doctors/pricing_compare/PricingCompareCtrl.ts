import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

/** Leads to the client's service for prices of procedures. */
export const PricingCompareCtrl = ({ appStorage, commonUtils }: Services, { params }: ScreenInputs) => ({
  title: commonUtils.getTranslatedTitle('procedure_price_compare'),
  isBack: !!commonUtils.decodeParams(params.params).back,
  directPathLink: OV_CONSTANTS.DIRECT_PATH_LINK,
  /** The line of the member's own plan. */
  pcoNumber: appStorage.get<UserInfo>('user_info')?.pco_number,
})
export type PricingCompareCtrl = ReturnType<typeof PricingCompareCtrl>
