import { openServerError } from '../guard/errorPages'
import { Orvia } from '../orvia'

interface FailedCall { status: number, url: string }

function callFailed(message: string, call: FailedCall) {
  const { commonUtils, throttle } = Orvia.services
  const { status, url } = call
  commonUtils.captureException(message, { ...call })
  if (status === 500) openServerError()
  if ([502, 503, 504].includes(status)) throttle.handleFailedStatus(status, url)
}

/** The call got no answer: the member is offline, or CORS refused it. */
async function callRefused(call?: FailedCall) {
  const { commonUtils, deviceService, throttle } = Orvia.services
  if (!deviceService.isMobileApp) await throttle.refreshOnlineStatus()
  if (Orvia.rootScope.isOnline) {
    commonUtils.captureException('Error due to CORS')
    if (call) throttle.handleFailedStatus(call.status, call.url)
  } else if (deviceService.isMobileApp) throttle.openNoConnectionModalOnce()
  else throttle.goToNoConnection()
}

/** Handles failed calls that embedded view packages publish. The packages show other errors themselves. */
export function handleError(error: unknown) {
  // The packages bring their own error classes, so look at the fields, not the class.
  const { message, errorResponse } = (error ?? {}) as Error & { errorResponse?: FailedCall }
  if (error instanceof TypeError) void callRefused(errorResponse)
  else if (errorResponse) callFailed(message, errorResponse)
}
