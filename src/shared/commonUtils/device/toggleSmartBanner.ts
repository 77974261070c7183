import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** Hides the banner for the phone app on the framed pages of the patient portal. */
export function toggleSmartBanner(stateName: string) {
  const { rootScope } = Orvia
  rootScope.isSmartBannerPublished = !(
    rootScope.isSmartBannerPublished && OV_CONSTANTS.HIDE_SMARTBANNER_STATES.includes(stateName)
  )
}
