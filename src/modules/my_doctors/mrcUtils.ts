/*
 * Picks the button that leads from a provider or facility to the member's records, and carries out
 * its click. `getMRCButtonText` turns a connection status and the viewer's permissions into one
 * button or none. `openGetMedicalRecordsButton` later takes that button back and compares its
 * `status` to choose a page or dialog, handing over to `connectMyChart` when the status has
 * MyChart enabled. The two hub functions stand apart from this path: one checks for a valid token,
 * the other opens the hub's dialog. Importing the module registers them all as the service
 * `mrcUtils`.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import type { KinfoldSectionPermissions } from '@/core/guard/sectionPermissions'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import type { MrcStatus } from './recordConnections'

const {
  ACCUMULATED_DOCTOR_PROFILE_STATUS: STATUS, CONNECT_MYCHART_MODAL_TEXT, MEDICAL_RECORDS_TAB_KEY: [PROVIDERS, LABS],
  MRC_STATUS, templateUrls, THEME_NAME,
} = OV_CONSTANTS

export interface RecordsButton { status: string, text: string }
/** A provider or, with `is_practice`, a facility. */
interface ProviderResult { is_practice?: boolean, result_object: { id: number } }

type ButtonName = keyof typeof MRC_STATUS.en

/** The button that leads to the member's records, if there is one. */
function buttonName(status: MrcStatus, isPractice: boolean, mayChange: boolean): ButtonName | undefined {
  // Facilities and providers keep their code in different fields, but both are compared with the
  // same `STATUS` values.
  const code = isPractice ? status.mrc_status : status.accumulated_status
  // The `!` only quiets the type checker. A missing code matches nothing here, so it ends up at
  // one of the two view buttons, or at none without the right to change.
  const isAny = (...codes: number[]) => codes.includes(code!)
  const isUnconnected = isAny(STATUS.NOT_CONNECTED, STATUS.PROVIDER_NOT_CONNECTED)
  const needsCredentials = isAny(STATUS.NEED_CREDENTIALS, STATUS.NEED_CREDENTIALS_NO_PORTAL)
  const isUnauthorized = status.location_mrc_support_map.some((location) => !location.is_authorized)
  // One unauthorized location is enough to make a provider partial. A facility is never partial,
  // so once connected it gets `VIEW_AUTHORIZED_CONNECTIONS`.
  const isPartial = !isPractice && !isUnconnected && (isUnauthorized || !status.is_connected)

  if (isUnconnected) {
    const hasPortal = status.is_mychart_enabled && status.is_connected
    // For example, `NOT_CONNECTED` with all locations authorized gives no button, while
    // `PROVIDER_NOT_CONNECTED` gives one whatever the locations say. MyChart that is both enabled
    // and connected suppresses either.
    return !hasPortal && (isUnauthorized || isAny(STATUS.PROVIDER_NOT_CONNECTED)) ? 'GET_MEDICAL_RECORDS' : undefined
  }
  // This is the parameter, which hides the imported guard of the same name. The check comes after
  // the unconnected case, so `GET_MEDICAL_RECORDS` is offered even without the right.
  if (!mayChange) return undefined
  if (needsCredentials) return 'ADD_LOGIN_CREDENTIALS'
  return isPartial ? 'VIEW_CONNECTIONS' : 'VIEW_AUTHORIZED_CONNECTIONS'
}

/**
 * Looked up on each call, so that the words follow the current language.
 */
const words = () => MRC_STATUS[Orvia.services.commonUtils.getCurrentLanguageCode() as keyof typeof MRC_STATUS]

function getMRCButtonText(
  status: MrcStatus, { is_practice }: ProviderResult, permissions: Partial<KinfoldSectionPermissions>,
): RecordsButton[] {
  const name = buttonName(status, !!is_practice, !!permissions.doctors?.all)
  return name ? [words()[name]] : []
}

/** Returns the dialog, if one opens, so that the screen can wait until it closes. */
function openGetMedicalRecordsButton(
  button: RecordsButton, { is_practice: isFacility = false, result_object }: ProviderResult, status: MrcStatus,
  isDataShared: boolean, offersSharing: boolean, needsCommitmentForm: boolean,
): ModalInstance | undefined {
  const { commonUtils } = Orvia.services
  const { ADD_LOGIN_CREDENTIALS, GET_MEDICAL_RECORDS } = MRC_STATUS.en
  const providerId = (isFacility && status.parent_organization) || result_object.id
  const { current, params } = router.globals

  // The button was made in the member's language but is compared with the English table, so
  // `status` has to be the same in each language. Only `text` may be translated.
  if (button.status === ADD_LOGIN_CREDENTIALS.status) {
    return void openPage('portal_doctors_list', { providerId, isFacility }, { waits: true })
  }
  if (button.status !== GET_MEDICAL_RECORDS.status) {
    return void openPage('medical_connection_list', { tab: isFacility && status.is_lab ? LABS : PROVIDERS })
  }
  if (status.is_mychart_enabled) return void connectMyChart(needsCommitmentForm, !isDataShared && offersSharing)

  const locations = status.location_mrc_support_map
  // A mix still counts as a way: if one location has no portal and the other is merely
  // unsupported, neither test holds and the records dialog opens. With no locations at all,
  // `every` is true and the unsupported dialog opens.
  const hasNoWay = locations.every(({ no_portal }) => no_portal)
    || locations.every(({ is_supported }) => String(is_supported) === 'false')
  return hasNoWay
    ? commonUtils.openUnsupportedOrUnknownPortalModal(providerId, isFacility)
    : commonUtils.openMedicalRecordModal(providerId, isFacility, current.name, params)
}

/** Opens the dialog for the client's portal. Brookhale only: a missing commitment form or data sharing comes first. */
function connectMyChart(needsCommitmentForm: boolean, needsDataSharing: boolean): void {
  const hasPages = THEME_CONSTANTS.APP_PORTAL === THEME_NAME.BROOKHALE
  const showDataSharing = needsDataSharing && mayChange('dataSharing')
  // When both are missing, the form goes first and `showDataSharing` tells its page that sharing
  // is still due.
  if (hasPages && needsCommitmentForm) void openPage('client_authorization', { showMyChartConnect: true, showDataSharing })
  else if (hasPages && showDataSharing) void openPage('client_data_sharing', { showMyChartConnect: true })
  else {
    const { GET_MEDICAL_RECORD } = CONNECT_MYCHART_MODAL_TEXT
    void Orvia.services.myChartUtils.openConnectMychartModal(undefined, undefined, GET_MEDICAL_RECORD)
  }
}

// Portals that are reached through a hub of several organisations

interface Hub { connection_hub_id: string }

/** Whether the member is signed in at the hub. */
async function tokenServiceGetMemberToken({ connection_hub_id }: Hub): Promise<boolean> {
  const { resourcesService, tokenServices } = Orvia.services
  try {
    const { jwt_token } = await resourcesService.getUserJWTToken()
    // The `await` has to stay inside the `try`, so that a failed token request also counts as not
    // signed in.
    return !!(await tokenServices.getTokenServiceToken(connection_hub_id, jwt_token)).hasValidToken
  } catch {
    return false
  }
}

/**
 * If the client's features can't be loaded, this rejects and no dialog opens.
 */
async function initiateConnectionHubFlow({ connection_hub_id }: Hub) {
  const { dynamicSettingsService, modalService } = Orvia.services
  const [{ mychart }, settings] = await Promise.all([
    // The settings only name the portal, so they may fail.
    dynamicSettingsService.clientFeatures(), dynamicSettingsService.memberDynamicSettings().catch(() => undefined),
  ])
  // Without a name for MyChart, a display name of "Elm" gives "Elm Patient Portal". With no
  // display name either, `trim` leaves "Patient Portal".
  const portal = mychart?.mychart_org_name?.long_version || `${settings?.client_info?.display_name ?? ''} Patient Portal`.trim()
  modalService.open({
    templateUrl: templateUrls.connectMyChart, controller: 'ConnectionHubCtrl', backdrop: 'static',
    resolve: { connection_hub_id, portal },
  })
}

/** Buttons and dialogs that lead from a provider to the member's records there. */
const mrcUtils = {
  getMRCButtonText, openGetMedicalRecordsButton, connectMyChart, tokenServiceGetMemberToken, initiateConnectionHubFlow,
}

declare module '@/core/orvia' {
  interface Services { mrcUtils: typeof mrcUtils }
}
Orvia.service('mrcUtils', () => mrcUtils)
