import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import type { ConnectResult } from './dodirUPIService'

export interface ConnectOptions {
  /** What the aggregator knows the member by; encoded already. */
  clientUserId: string
  clientId: string
  mode: string
  language: string
  publicToken?: string
  /** The page stands over the app like a dialog. */
  modal: 1
  style: object
  finish?: (error: null, result: ConnectResult) => void
  close?: () => void
}
type Message =
  | { type: 'hapi-connect-open', token: { sessionToken: string } }
  | { type: 'hapi-connect-finish', token: ConnectResult }
  | { type: 'hapi-connect-popup-iframe', url: string }
  | { type: 'hapi-connect-close' | 'hapi-close-popup-iframe' | 'hapi-close-popup-mobile' }

export const SESSION_KEY = 'humanapiSessionToken'
const PAGE = configConstant.DODIRU_CONNECT_URL + OV_CONSTANTS.APIUrls.externalEndPoints.human_api_embed_url
const OVER_ALL = 'position: fixed; inset: 0; z-index: 99999; margin: auto; border: 0'

let asked: ConnectOptions | undefined
let page: HTMLIFrameElement | undefined
let popup: HTMLIFrameElement | undefined
const loading = Object.assign(document.createElement('i'), { className: 'preloader-small' })
loading.style.cssText = OVER_ALL

function openFrame(id: string, src: string) {
  const frame = Object.assign(document.createElement('iframe'), { id, src })
  frame.style.cssText = `${OVER_ALL}; width: 100%; height: 100%`
  document.body.append(frame)
  return frame
}

function addressFor({ clientId, clientUserId, language, mode, publicToken, style }: ConnectOptions) {
  const sessionToken = localStorage.getItem(SESSION_KEY)
  return [
    `${PAGE}?clientUserId=${clientUserId}`, `clientId=${clientId}`, publicToken && `publicToken=${publicToken}`,
    sessionToken && `sessionToken=${sessionToken}`, `lang=${language}`, `style=${encodeURIComponent(JSON.stringify(style))}`,
    'modal=1', `mode=${mode}`,
  ].filter(Boolean).join('&')
}

const answers: { [Type in Message['type']]: (message: Extract<Message, { type: Type }>) => void } = {
  'hapi-connect-open': ({ token }) => {
    localStorage.setItem(SESSION_KEY, token.sessionToken)
    loading.remove()
  },
  'hapi-connect-finish': ({ token }) => {
    end()
    asked?.finish?.(null, token)
  },
  'hapi-connect-close': () => {
    end()
    asked?.close?.()
  },
  // Where the member signs in with the maker of a device.
  'hapi-connect-popup-iframe': ({ url }) => { if (/^https?:/i.test(url)) popup = openFrame('hapi-popup-iframe', url) },
  'hapi-close-popup-iframe': () => {
    popup?.remove()
    tellAdded()
  },
  'hapi-close-popup-mobile': () => tellAdded(),
}
function tellAdded() {
  page?.contentWindow?.postMessage(JSON.stringify({ type: 'hapi-external-auth-added' }), new URL(PAGE).origin)
}
function end() {
  for (const part of [loading, page, popup]) part?.remove()
  page = popup = undefined
}

window.addEventListener('message', ({ data, origin }) => {
  if (!page || origin !== new URL(PAGE).origin) return
  try {
    const message = JSON.parse(data as string) as Message
    answers[message.type]?.(message as never)
  } catch { /* Others talk over the same window. */ }
})

/** The aggregator's connect page, in a frame over the whole window. It reports by messages. */
export const HumanConnect = {
  open(options: ConnectOptions) {
    end()
    asked = options
    document.body.append(loading)
    page = openFrame('human-connect', addressFor(options))
  },
  end,
}
