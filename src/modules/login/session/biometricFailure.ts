/*
 * Decides by the kind of failure whether the member sees a dialog, whether the failure is
 * reported, or both. Three known kinds open a dialog of their own, and missing hardware is only
 * reported.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

/** Shows the member why the fingerprint could not be set up. */
export function handleFailureResponse(failure: unknown) {
  const { commonUtils } = Orvia.services
  const { FINGERPRINT_NOT_ADDED, STORAGE_NOT_AVAILABLE, API_ERROR, ERROR, HARDWARE_NOT_FOUND } = OV_CONSTANTS.NOTIFY_MODAL_TEXT_TYPES
  switch (failure) {
    case FINGERPRINT_NOT_ADDED:
    case STORAGE_NOT_AVAILABLE:
    case API_ERROR:
      return void commonUtils.openNotificationTouchIDModal(failure)
    case HARDWARE_NOT_FOUND:
      return commonUtils.captureException('common_utils.handleFailureResponse HARDWARE_NOT_FOUND triggered')
    // Leaves the switch for the general dialog below, without a report. Unknown failures get both.
    case ERROR: break
    default: commonUtils.captureException(`common_utils.handleFailureResponse ${JSON.stringify(failure)}`)
  }
  void commonUtils.openNotificationTouchIDModal(false)
}
