import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { sameSession } from '@/core/storage/sameSession'
import { inBrowser } from '@/core/storage/stored'
import { translate } from '@/core/texts/texts'
import type { ConnectMode, ConnectResult } from './dodirUPIService'

export interface ConnectOptions {
  /** The member's id at the aggregator, URL-encoded already. */
  clientUserId: string
  clientId: string
  mode: ConnectMode
  language: string
  publicToken?: string
  /** The page stands over the app like a dialog. */
  modal: 1
  style: object
  finish?: (error: null, result: ConnectResult) => void
  close?: () => void
}

export const lastSession = inBrowser<string>('humanapiSessionToken')
const PAGE = configConstant.DODIRU_CONNECT_URL + OV_CONSTANTS.APIUrls.externalEndPoints.human_api_embed_url

function addressFor({ clientId, clientUserId, language, mode, publicToken, style }: ConnectOptions) {
  const sessionToken = lastSession.get()
  return [
    `${PAGE}?clientUserId=${clientUserId}`, clientId && `clientId=${clientId}`, publicToken && `publicToken=${publicToken}`,
    sessionToken && `sessionToken=${sessionToken}`, `lang=${language}`, `style=${encodeURIComponent(JSON.stringify(style))}`,
    'modal=1', `mode=${mode}`,
  ].filter(Boolean).join('&')
}

/** Page of the outside service that collects health data. Members connect a device or a medical source there. */
export const HumanConnect = {
  open(options: ConnectOptions) {
    // `close` is also called when another page closes the dialog, but not after the session has ended.
    const goesOn = sameSession()
    Orvia.services.modalService.open<ConnectResult>({
      templateUrl: OV_CONSTANTS.templateUrls.connectPage, windowClass: '',
      resolve: {
        address: addressFor(options), title: translate(options.mode === 'medical' ? 'Add New Medical Source' : 'Connect a device'),
      },
    }).result.then((result) => options.finish?.(null, result), () => { if (goesOn()) options.close?.() })
  },
}
