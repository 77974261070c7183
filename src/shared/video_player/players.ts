/*
 * Decides from an address how a video is played, and gives Vimeo, YouTube and plain video elements
 * the same three controls. The two outside players load first and look for their element
 * afterwards, so they may return no player at all.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { getVideoData } from '../commonUtils/content/getVideoData'
import { getHostName } from '../commonUtils/navigation/queryString'
import { youTubePlayer } from './youTubePlayer'

export interface VideoEvents { ready(): void, ended(): void, failed(): void }
/**
 * `isPaused` may return a promise, as it does for Vimeo, so await it: an unresolved promise would
 * count as true.
 */
export interface Player {
  play(): unknown
  pause(): unknown
  isPaused(): boolean | Promise<boolean>
}

const { PLAYER_VIMEO_URL, YOUTUBE_URL, YOU_TUBE_PLAYER_PAUSED_STATE } = OV_CONSTANTS
const FILES = [
  'ogx', '3g2', '3gpp', 'f4p', '3gp', 'avi', 'rm', 'oga', 'mpeg', 'mov', 'm4v', '3gp2', 'mpg', 'f4v', 'm4p', 'mp4', 'qt',
  'flv', 'm4r', 'f4b', 'ogg', '3gpp2', 'm4b', 'ogv', 'wma', 'webm', 'f4a', 'vob', 'm4a', 'wmv', 'mkv', 'mpv',
]

/**
 * The extension is whatever follows the last dot, compared with case. "walk.MP4" and
 * "walk.mp4?width=2" therefore count as pages.
 */
export function kindOf(address: string) {
  const host = getHostName(address)
  if (host === PLAYER_VIMEO_URL) return 'vimeo'
  if (host === YOUTUBE_URL) return 'youTube'
  return FILES.includes(address.split('.').at(-1)!) ? 'file' : 'page'
}

/** The element for the player. It is gone if the member has left before the player loads. */
type Place = () => HTMLElement | null

export async function vimeo(
  place: Place, url: string, autoplay: boolean, { ready, ended, failed }: VideoEvents,
): Promise<Player | undefined> {
  const { default: Vimeo } = await import('@vimeo/player')
  // Asked for only after the import, because the element can disappear while that loads.
  const element = place()
  if (!element) return
  const player = new Vimeo(element, { url: url as `https://player.vimeo.com/video/${string}`, autoplay })
  player.on('ended', ended)
  // A player that can't get ready reports `failed` instead of `ready`.
  player.ready().then(ready, failed)
  return { play: () => player.play(), pause: () => player.pause(), isPaused: () => player.getPaused() }
}

export async function youTube(place: Place, address: string, events: VideoEvents): Promise<Player | undefined> {
  const player = await youTubePlayer(place, getVideoData(address), events)
  return player && {
    play: () => player.playVideo(), pause: () => player.pauseVideo(),
    // Only the paused state counts; a video that hasn't started or has ended is not paused.
    isPaused: () => player.getPlayerState() === YOU_TUBE_PLAYER_PAUSED_STATE,
  }
}

export const file = (video: HTMLVideoElement): Player =>
  ({ play: () => video.play(), pause: () => video.pause(), isPaused: () => video.paused })
