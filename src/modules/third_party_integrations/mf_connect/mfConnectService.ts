import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { MfConnectClient } from './mfConnectClient'
import type { MfConnection } from './mfConnectClient'

/** What the host is told. */
const USER_EVENTS = {
  ON_ERROR: 'onError', ON_OPEN_DIALOG: 'onOpenDialog', ON_CLOSE_DIALOG: 'onCloseDialog',
  ON_SEARCH_DOCTOR: 'onSearchDoctor', ON_SEARCH_LOCATION: 'onSearchLocation', ON_SEARCH_PORTAL: 'onSearchPortal',
  ON_SELECT_DOCTOR: 'onSelectDoctor', ON_SELECT_LOCATION: 'onSelectLocation', ON_SELECT_DOCTOR_LOCATION: 'onSelectDoctorLocation',
  ON_SELECT_PORTAL: 'onSelectPortal', ON_SELECT_DOCTOR_PORTAL: 'onSelectDoctorPortal', ON_SELECT_LOCATION_PORTAL: 'onSelectLocationPortal',
  ON_CREATE_CONNECTION: 'onCreateConnection', ON_UPDATE_CONNECTION: 'onUpdateConnection', ON_REFRESH_CONNECTION: 'onRefreshConnection',
  ON_DELETE_CONNECTION: 'onDeleteConnection', ON_REDIRECT_USER: 'onRedirectUser', ON_DONE_MAKING_CONNECTIONS: 'onDoneMakingConnections',
  ON_VALIDATING_CREDENTIALS_ERROR: 'onValidatingCredentialsError', ON_VALIDATING_CREDENTIALS_TIMEOUT: 'onValidatingCredentialsTimeout',
  ON_VALIDATING_CREDENTIALS_SUCCESS: 'onValidatingCredentialsSuccess', ON_USER_CLICK_REVIEW_CONNECTIONS: 'onUserClickReviewConnections',
  ON_USER_CLICK_ADD_CONNECTION: 'onUserClickAddConnection', ON_CANCEL: 'onCancel',
} as const
export type MfEvent = keyof typeof USER_EVENTS

/** How the widget signs in to the service that fetches records from patient portals, and whom it tells what happens. */
export interface MfConnectData {
  url: string
  customerUuid: string
  userUuid: string
  accessToken: string
  apiKey?: string
  onEvent?(name: string, payload: { connection?: MfConnection, [more: string]: unknown }): void
  /** The widget opens with this portal. */
  preSelectedPortal?: { portalId: number }
  recommendedPortals?: { portalId: number }[]
}

/** Links the patient portals of the member's doctors, for an administrator who acts as the member. */
export class MfConnect {
  constructor(private services: Services) {}
  readonly USER_EVENTS = USER_EVENTS

  launch(data: MfConnectData) {
    const client = new MfConnectClient(data)
    const tell = (event: MfEvent) => data.onEvent?.(USER_EVENTS[event], { target: client })
    this.services.modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.mfConnect, controller: 'MfConnectCtrl', size: 'SIZE_504', windowClass: '',
      resolve: { client, data },
    }).result.then(() => tell('ON_DONE_MAKING_CONNECTIONS'), () => tell('ON_CLOSE_DIALOG'))
  }
}

declare module '@/core/orvia' {
  interface Services { MfConnect: MfConnect }
}
Orvia.service('MfConnect', (services) => new MfConnect(services))
