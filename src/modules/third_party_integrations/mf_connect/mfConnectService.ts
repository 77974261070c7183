import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { MfConnectClient } from './mfConnectClient'
import type { MfConnection } from './mfConnectClient'
import { MfEvents, USER_EVENTS } from './mfEvents'

/**
 * What the page that opens the widget passes in: the sign-in to the service that
 * fetches records from patient portals, and `onEvent`, called with all that happens.
 */
export interface MfConnectData {
  url: string
  customerUuid: string
  userUuid: string
  accessToken: string
  apiKey?: string
  onEvent?(name: string, payload: { connection?: MfConnection, [more: string]: unknown }): void
  enableMixpanelTracking?: boolean
  enableMixpanelDebug?: boolean
  preSelectedPortal?: { portalId: number }
  recommendedPortals?: { portalId: number }[]
  /** The member's profile at the service, which the widget looks up. */
  profileId?: string | number
  /** The connections that the widget has loaded last. */
  profileData?: { connectionsList: MfConnection[] }
}

/** Links the patient portals of the member's doctors, for an administrator who acts as the member. */
export class MfConnect {
  constructor(private services: Services) {}
  readonly USER_EVENTS = USER_EVENTS

  launch(data: MfConnectData) {
    const client = new MfConnectClient()
    const events = new MfEvents(data, client)
    this.services.modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.mfConnect, controller: 'MfConnectCtrl', size: 'SIZE_504', windowClass: '',
      resolve: { client, data, events },
    }).result.then(() => events.tell('ON_DONE_MAKING_CONNECTIONS'), () => events.tell('ON_CLOSE_DIALOG'))
  }
}

declare module '@/core/orvia' {
  interface Services { MfConnect: MfConnect }
}
Orvia.service('MfConnect', (services) => new MfConnect(services))
