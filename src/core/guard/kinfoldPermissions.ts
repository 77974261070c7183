import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import { ApiError } from '../rest/client'

/** Loads what the acting member may see. When it fails nothing may be seen, and a page or dialog says why. */
export async function loadKinfoldPermissions(): Promise<boolean> {
  const { appStorage, commonUtils, kinfoldService } = Orvia.services
  const token = appStorage.get('auth_token')
  // An answer that comes after sign-out or a switch must not open the next member's sections.
  const isOfAnother = () => appStorage.get('auth_token') !== token
  try {
    const granted = await kinfoldService.kinfoldPermissions()
    if (isOfAnother()) return false
    Orvia.rootScope.hasKFCompleteAccess = granted.has_complete_access
    kinfoldService.setHasCompleteAccess(granted.has_complete_access)
    kinfoldService.setHasNotificationSectionAccess(granted.notification_section_access)
    kinfoldService.setPermissions(granted.normal_sections ?? [])
    return true
  } catch (error) {
    if (isOfAnother()) return false
    Orvia.rootScope.hasKFCompleteAccess = false
    kinfoldService.setHasCompleteAccess(false)
    kinfoldService.setHasNotificationSectionAccess(false)
    kinfoldService.setPermissions([])

    const status = error instanceof ApiError ? error.status : undefined
    if (commonUtils.getExpectedExceptionStatusCodes().includes(status!)) {
      void commonUtils.goToState(OV_CONSTANTS.ROUTE_STATES.HIGH_VOLUME_REQUESTS_ERROR_PAGE)
    } else if (status === OV_CONSTANTS.settings.SERVER_ERROR) {
      void commonUtils.goToState('server_error')
    } else {
      Orvia.rootScope.isApiFailureModalOpen = true
      const closed = () => { Orvia.rootScope.isApiFailureModalOpen = false }
      commonUtils.openApiFailureModal().result.then(closed, closed)
    }
    return false
  }
}

declare module '../orvia' {
  interface RootScope { hasKFCompleteAccess?: boolean, isApiFailureModalOpen?: boolean }
}
