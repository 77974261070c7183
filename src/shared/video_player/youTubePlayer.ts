import { OV_CONSTANTS } from '@/core/constants'
import type { VideoData } from '../commonUtils/content/getVideoData'
import type { VideoEvents } from './players'

export interface YouTubePlayer {
  destroy(): void
  playVideo(): void
  pauseVideo(): void
  getPlayerState(): number
}
interface PlayerApi {
  Player: new (place: HTMLElement, settings: {
    videoId: string, playerVars: object
    events: { onReady(): void, onStateChange(event: { data: number }): void, onError(): void }
  }) => YouTubePlayer
}

const ENDED = 0
let arriving: Promise<PlayerApi> | undefined

/** Loads YouTube's script with the first video. It is loaded only once, as it announces itself only once. */
const fetchApi = () => arriving ??= new Promise((resolve, reject) => {
  window.onYouTubeIframeAPIReady = () => resolve(window.YT!)
  const script = Object.assign(document.createElement('script'), {
    id: OV_CONSTANTS.IFRAME_ID, src: OV_CONSTANTS.YOUTUBE_IFRAME_URL,
    onerror() {
      // The next video tries again.
      arriving = undefined
      script.remove()
      reject(new Error('The video player did not arrive.'))
    },
  })
  document.head.append(script)
})

/** Undefined when the member has left before the script arrives. */
export async function youTubePlayer(
  place: () => HTMLElement | null, { videoId, params }: VideoData, { ready, ended, failed }: VideoEvents,
): Promise<YouTubePlayer | undefined> {
  const { Player } = window.YT?.Player ? window.YT : await fetchApi()
  const element = place()
  return element ? new Player(element, {
    videoId, playerVars: params,
    events: { onReady: ready, onStateChange: ({ data }) => { if (data === ENDED) ended() }, onError: failed },
  }) : undefined
}

declare global {
  interface Window {
    YT?: PlayerApi
    onYouTubeIframeAPIReady?: () => void
  }
}
