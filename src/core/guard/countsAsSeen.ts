import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'

const { KINFOLD_ALL_PERMISSION, SECTIONS_MAP } = OV_CONSTANTS

/** Whether what is looked at counts as seen by the member: a helper's look takes no warning away, unless they look after everything. */
export function countsAsSeen(): boolean {
  const { rootScope, services: { kinfoldService } } = Orvia
  // Full access may come as the grant for all sections alone.
  return kinfoldService.isOriginalUser() || !!rootScope.hasKFCompleteAccess
    || kinfoldService.getPermissions()?.[SECTIONS_MAP.all] === KINFOLD_ALL_PERMISSION
}
