import { leaveFor } from '../openPage'
import { Orvia } from '../orvia'

interface FailedCall { status: number, url: string }

/** How an embedded view package tells of a failed call. */
export class MicroFrontendHttpError extends Error {
  constructor(message: string, readonly errorResponse: FailedCall) { super(message) }
}

function callFailed({ message, errorResponse }: MicroFrontendHttpError) {
  const { commonUtils, throttle } = Orvia.services
  const { status, url } = errorResponse
  commonUtils.captureException(message, { ...errorResponse })
  if (status === 500) void leaveFor('server_error')
  if ([502, 503, 504].includes(status)) throttle.handleFailedStatus(status, url)
}

/** The network, or a rule of the browser about foreign servers, refused the call. */
async function callRefused({ errorResponse }: TypeError & { errorResponse?: FailedCall }) {
  const { commonUtils, deviceService, throttle } = Orvia.services
  if (!deviceService.isMobileApp) await throttle.refreshOnlineStatus()
  if (Orvia.rootScope.isOnline) {
    commonUtils.captureException('Error due to CORS')
    if (errorResponse) throttle.handleFailedStatus(errorResponse.status, errorResponse.url)
  } else if (deviceService.isMobileApp) throttle.openNoConnectionModalOnce()
  else throttle.goToNoConnection()
}

/** Hears the errors that embedded view packages publish; they show their own messages for the rest. */
export function handleError(error: unknown) {
  if (error instanceof MicroFrontendHttpError) callFailed(error)
  else if (error instanceof TypeError) void callRefused(error)
}
