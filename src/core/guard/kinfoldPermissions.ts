import { mayMove } from '../askToLeave'
import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { ApiError } from '../rest/client'
import { needsUpdate } from '../rest/openUpdateModal'
import { routeOf, router } from '../router'
import { sameSession } from '../storage/sameSession'
import { openInstead, openServerError } from './errorPages'
import { hasStateAccess } from './rights'

/** Fetches what the current member may see. False: the session has changed meanwhile, so the answer is dropped. */
export async function readKinfoldPermissions(refresh = false): Promise<boolean> {
  const { rootScope, services: { kinfoldService } } = Orvia
  const goesOn = sameSession()
  const granted = await kinfoldService.kinfoldPermissions(refresh)
  if (!goesOn()) return false
  rootScope.hasKFCompleteAccess = granted.has_complete_access
  kinfoldService.setHasCompleteAccess(granted.has_complete_access)
  kinfoldService.setHasNotificationSectionAccess(granted.notification_section_access)
  kinfoldService.setPermissions(granted.normal_sections ?? [])
  return true
}

/** Fetches the rights before a page opens. A failure shows an error page or dialog, and the next change of page tries again. */
export async function loadKinfoldPermissions(): Promise<boolean> {
  const goesOn = sameSession()
  try {
    return await readKinfoldPermissions()
  } catch (error) {
    if (goesOn()) tell((error as ApiError).status)
    return false
  }
}

/** Whether `rightRefused` is fetching the rights. Turns false when the session ends, as its requests never settle then. */
let isLooking = () => false
/** After a 403, fetches a helper's rights again, as the member may have withdrawn one. Closes the open page if it needs that right. */
export async function rightRefused() {
  if (isLooking() || Orvia.services.kinfoldService.isOriginalUser()) return
  isLooking = sameSession()
  const isRead = await readKinfoldPermissions(true).catch(() => false)
  isLooking = () => false
  const { current, params, transition } = router.globals
  if (isRead && !transition && !hasStateAccess(routeOf(current), params) && mayMove()) openInstead('kinfold_no_access')
}

function tell(status: number) {
  const { rootScope, services: { commonUtils } } = Orvia
  rootScope.kinfoldSectionPermissions = undefined
  if (needsUpdate(status)) return
  if (commonUtils.getExpectedExceptionStatusCodes().includes(status)) {
    return openInstead(OV_CONSTANTS.ROUTE_STATES.HIGH_VOLUME_REQUESTS_ERROR_PAGE)
  }
  if (status === OV_CONSTANTS.settings.SERVER_ERROR) return openServerError()
  // "Back" still works behind the dialog. If the next page fails, too, don't open a second dialog.
  if (rootScope.isApiFailureModalOpen) return
  rootScope.isApiFailureModalOpen = true
  const closed = () => { rootScope.isApiFailureModalOpen = false }
  commonUtils.openApiFailureModal().result.then(closed, closed)
}

declare module '../orvia' {
  interface RootScope { hasKFCompleteAccess?: boolean, isApiFailureModalOpen?: boolean }
}
