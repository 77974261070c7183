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

/** The network, or a rule of the browser about foreign servers, refused the call. */
async function callRefused(call?: FailedCall) {
  const { commonUtils, deviceService, throttle } = Orvia.services
  if (!deviceService.isMobileApp) await throttle.refreshOnlineStatus()
  if (Orvia.rootScope.isOnline) {
    commonUtils.captureException('Error due to CORS')
    if (call) throttle.handleFailedStatus(call.status, call.url)
  } else if (deviceService.isMobileApp) throttle.openNoConnectionModalOnce()
  else throttle.goToNoConnection()
}

/** Hears the errors that embedded view packages publish; they show their own messages for the rest. */
export function handleError(error: unknown) {
  // The packages bring the class of their errors along, so it is known by what it carries.
  const { message, errorResponse } = (error ?? {}) as Error & { errorResponse?: FailedCall }
  if (error instanceof TypeError) void callRefused(errorResponse)
  else if (errorResponse) callFailed(message, errorResponse)
}
