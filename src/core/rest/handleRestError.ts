import { OV_CONSTANTS } from '../constants'
import { configConstant } from '../environment'
import { latestTarget } from '../guard'
import { Orvia } from '../orvia'
import { router } from '../router'
import type { RestAnswer } from './client'
import { openUpdateModal } from './openUpdateModal'

const { APP_ROUTES, ROUTE_STATES, UNIT_TEST_CASE_SERVER, settings } = OV_CONSTANTS

/** A failed answer; those of the GraphQL services come in the same form. */
export interface RestErrorResponse extends Omit<RestAnswer, 'config'> {
  type?: 'GraphQL Error'
  config: Pick<RestAnswer['config'], 'url'> & Partial<RestAnswer['config']>
}

/** Their pages say themselves that there is no such record. */
const PAGES_WITH_OWN_NOT_FOUND: string[] = [
  ROUTE_STATES.JOURNEY_QUIZ_ANSWERS, ROUTE_STATES.CHALLENGE_DETAILS, ROUTE_STATES.CHALLENGE,
  ROUTE_STATES.JOURNEY_QUIZ_QUESTIONS, ROUTE_STATES.REWARD_PARTNER_DETAILS, ROUTE_STATES.LAB_DETAIL,
  ROUTE_STATES.VIRTUAL_HEALTH_PROGRAM, ROUTE_STATES.JOURNEY_DETAIL, ROUTE_STATES.ASSESSMENT_DETAIL,
  ROUTE_STATES.QUIZ_BASE, ROUTE_STATES.INSURANCE_PAYOR_EDIT, ROUTE_STATES.KINFOLD_PROFILE, ROUTE_STATES.CLAIM_EOB_DOC,
  ROUTE_STATES.QUESTIONNAIRE_QUESTIONS, APP_ROUTES.APPOINTMENTS.DETAIL,
  APP_ROUTES.APPOINTMENTS.DETAIL_USING_APPOINTMENT_NUMBER,
]

async function isReportable({ status, type }: RestErrorResponse) {
  if (type) return status >= settings.NETWORK_FAILURE
  if (location.hostname === UNIT_TEST_CASE_SERVER || !configConstant.SENTRY_DSN) return false
  if (status >= settings.SENTRY_DATA_CODE) return true
  if (status !== settings.CORS_STATUS_CODE) return false
  const { rootScope, services: { commonUtils, deviceService } } = Orvia
  return deviceService.isMobileApp ? rootScope.isOnline : commonUtils.isUserOnline()
}

function report({ status, type, data }: RestErrorResponse) {
  const message = type ? `GraphQL Network Failure Error with response code ${status}` : `API error with ${status} code`
  Orvia.services.commonUtils.captureException(message, { response: data }, 'error', { status: String(status) })
}

/** Moves the member to the page that tells of the failure, unless they have left the page that asked. */
function openErrorPage({ status, config: { fromState } }: RestErrorResponse) {
  const isStillThere = !fromState || !latestTarget || latestTarget === fromState
  if (status === settings.SERVER_ERROR && isStillThere) {
    void Orvia.services.commonUtils.goToState('server_error')
  }
  if (status === settings.NOT_FOUND && !PAGES_WITH_OWN_NOT_FOUND.includes(fromState ?? '')) {
    void router.stateService.go('page_not_found', {}, { location: 'replace' })
  }
}

/** What a failure means for the whole app. The caller's promise rejects beside it. */
export async function handleRestError(failed: RestErrorResponse) {
  if (failed.config.params?.ignore_error) return
  const { accountsService, deviceService, throttle } = Orvia.services
  throttle.handleFailedStatus(failed.status, failed.config.url)

  if (await isReportable(failed)) report(failed)
  else if (!failed.type) {
    if (deviceService.isMobileApp && failed.status === settings.APP_EXPIRED) return openUpdateModal(failed.data)
    if ([settings.INVALID_TOKEN, settings.TOKEN_EXPIRED_CODE].includes(failed.status)) accountsService.logout(true)
  }
  openErrorPage(failed)
}
