import { mayMove } from '../askToLeave'
import { OV_CONSTANTS } from '../constants/first'
import { Orvia } from '../orvia'
import type { ApiError } from '../rest/client'
import { needsUpdate } from '../rest/openUpdateModal'
import { routeOf, router } from '../router'
import { sameSession } from '../storage/sameSession'
import { openInstead, openServerError } from './errorPages'
import { hasStateAccess } from './rights'

/** Reads what the acting member may see. False: meanwhile somebody else has come, to whom nothing of it may open. */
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

/** The same for a change of screen: when it fails, a page or dialog says so, and the next change asks again. */
export async function loadKinfoldPermissions(): Promise<boolean> {
  const goesOn = sameSession()
  try {
    return await readKinfoldPermissions()
  } catch (error) {
    if (goesOn()) tell((error as ApiError).status)
    return false
  }
}

/** The answer never comes once its session has ended. */
let isLooking = () => false
/** Whoever is acted for may have taken a right back meanwhile: then its page closes, and nothing leads there any more. */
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
  // The browser's own buttons still lead to other pages, which fail alike.
  if (rootScope.isApiFailureModalOpen) return
  rootScope.isApiFailureModalOpen = true
  const closed = () => { rootScope.isApiFailureModalOpen = false }
  commonUtils.openApiFailureModal().result.then(closed, closed)
}

declare module '../orvia' {
  interface RootScope { hasKFCompleteAccess?: boolean, isApiFailureModalOpen?: boolean }
}
