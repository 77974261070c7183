import { mayMove } from '../askToLeave'
import { OV_CONSTANTS } from '../constants/first'
import { configConstant } from '../environment'
import { openServerError } from '../guard/errorPages'
import { rightRefused } from '../guard/kinfoldPermissions'
import { signInAgain } from '../guard/signInAgain'
import { latestTarget, wantedPage } from '../guard/wantedPage'
import { goOnWithoutSession } from '../guard/withoutSession'
import { Orvia } from '../orvia'
import { routeOf, router } from '../router'
import { isSendingAnything } from '../sending/sending'
import type { RestAnswer } from './client'
import { endsSession } from './endsSession'
import { needsUpdate, openUpdateModal } from './openUpdateModal'

const { settings } = OV_CONSTANTS

/** A failed answer; those of the GraphQL services come in the same form. */
export interface RestErrorResponse extends Omit<RestAnswer, 'config'> {
  type?: 'GraphQL Error'
  config: Pick<RestAnswer['config'], 'url'> & Partial<RestAnswer['config']>
}

async function isReportable({ status, type }: RestErrorResponse) {
  if (type) return status >= settings.NETWORK_FAILURE
  const { rootScope, services: { commonUtils, deviceService, throttle } } = Orvia
  if (commonUtils.isLocalServer() || !configConstant.SENTRY_DSN) return false
  if (status >= settings.SENTRY_DATA_CODE) return true
  if (status !== settings.CORS_STATUS_CODE) return false
  if (!deviceService.isMobileApp) await throttle.lookOnce()
  return rootScope.isOnline
}

function report({ status, type, data }: RestErrorResponse) {
  const message = type ? `GraphQL Network Failure Error with response code ${status}` : `API error with ${status} code`
  Orvia.services.commonUtils.captureException(message, { response: data }, 'error', { status: String(status) })
}

/** Opens the error page, unless the member has left the page that sent the request. */
function openErrorPage({ status, config: { fromState, inBackground, isChange } }: RestErrorResponse) {
  if (inBackground || isChange || (fromState && latestTarget && latestTarget !== fromState)) return
  const isNotFound = status === settings.NOT_FOUND && !(fromState && routeOf(router.stateRegistry.get(fromState))?.wordsNotFound)
  if (status !== settings.SERVER_ERROR && !isNotFound) return
  // While something is typed or being sent, a dialog reports the failure and the page stays.
  if (!router.globals.transition && !mayMove()) Orvia.services.commonUtils.openErrorModal(false, true)
  else if (isNotFound) void router.stateService.go('page_not_found', {}, { location: 'replace' })
  else openServerError()
}

/** Whether a request was sent with this session's token. Only then can its failure end the session. */
function isOfThisSession(authorization?: string) {
  const { appStorage, Divurodarez } = Orvia.services
  const token = appStorage.get('auth_token')
  return !!authorization && authorization === Divurodarez.headers.authorization && (!token || authorization === `Token ${token}`)
}

/** Handles what a failure means for the whole app, such as the end of the session. The caller's promise rejects as well. */
export async function handleRestError(failed: RestErrorResponse, authorization?: string) {
  if (failed.config.params?.ignore_error) return
  const { throttle } = Orvia.services
  const { config, status } = failed
  if (status === settings.FORBIDDEN_CODE) void rightRefused()
  if (isSendingAnything()) {
    // The request may be part of the change that is being sent, so it opens no error
    // page. If the change fails because of an overload, `sending` reports that itself.
    config.isChange = true
    void throttle.trackEssentialApiStatus(config.url, status)
  } else if (config.isUnasked) void throttle.trackEssentialApiStatus(config.url, status)
  else throttle.handleFailedStatus(status, config.url, config.isChange || config.inBackground)

  if (await isReportable(failed)) report(failed)
  else if (!failed.type) {
    if (needsUpdate(status)) return openUpdateModal(failed.data)
    if (endsSession(failed) && isOfThisSession(authorization) && !goOnWithoutSession()) {
      const page = wantedPage()
      signInAgain(page?.state, page?.params)
    }
  }
  openErrorPage(failed)
}
