import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'

const { KINFOLD_ALL_PERMISSION, SECTIONS_MAP } = OV_CONSTANTS

/** Whether what is opened now counts as seen by the member. A helper's view doesn't, unless they have full access. */
export function countsAsSeen(): boolean {
  const { rootScope, services: { kinfoldService } } = Orvia
  // Full access may also come as a grant for the section `all` only.
  return kinfoldService.isOriginalUser() || !!rootScope.hasKFCompleteAccess
    || kinfoldService.getPermissions()?.[SECTIONS_MAP.all] === KINFOLD_ALL_PERMISSION
}
