import { OV_CONSTANTS } from '@/core/constants'
import { videoErrorModal } from '../dialogs/journeys/videoErrorModal'

/** The embedded player's own interface, as far as it is used. */
interface PlayerApi {
  Player: new (elementId: string, settings: {
    videoId: string, playerVars: object
    events: { onReady(): void, onStateChange(event: { data: number }): void, onError(): void }
  }) => VideoPlayer
}
export interface VideoPlayer { destroy(): void, pauseVideo(): void }
export interface MediaState { playerReady?: boolean, inProgress?: boolean, youTubePlayer?: VideoPlayer }

const ENDED = 0

function addScript(failed: () => void) {
  if (document.getElementById(OV_CONSTANTS.IFRAME_ID)) return
  const script = Object.assign(document.createElement('script'), {
    id: OV_CONSTANTS.IFRAME_ID, src: OV_CONSTANTS.YOUTUBE_IFRAME_URL,
    // The next video tries again.
    onerror() { script.remove(); failed() },
  })
  const first = document.querySelector('script')
  if (first) first.before(script)
  else document.head.append(script)
}

/** Puts a player into the element as soon as the service's script has arrived. */
export function addGoogleAPIScript(
  elementId: string, mediaState: MediaState, videoId: string, journeyContext: { journeyId?: number, params?: unknown },
  level?: number, stage?: number, playerVars: object = {},
): void {
  // The member may have gone on before the script arrives.
  const isShown = () => !!document.getElementById(elementId)
  let hasFailed = false
  const fail = () => {
    if (hasFailed || !isShown()) return
    hasFailed = true
    videoErrorModal(journeyContext, 'journey_detail', { journeyId: journeyContext.journeyId, level, stage })
  }
  const createPlayer = () => {
    if (!isShown()) return
    mediaState.youTubePlayer = new window.YT!.Player(elementId, {
      videoId, playerVars,
      events: {
        onReady: () => { mediaState.playerReady = true },
        onStateChange: ({ data }) => { if (data === ENDED) mediaState.inProgress = false },
        onError: fail,
      },
    })
  }
  // The script announces itself once; later players need not wait.
  if (window.YT?.Player) createPlayer()
  else window.onYouTubeIframeAPIReady = createPlayer
  addScript(fail)
}

declare global {
  interface Window {
    YT?: PlayerApi
    onYouTubeIframeAPIReady?: () => void
  }
}
