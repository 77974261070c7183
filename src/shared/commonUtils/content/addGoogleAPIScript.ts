import { youTubePlayer } from '../../video_player/youTubePlayer'
import type { YouTubePlayer } from '../../video_player/youTubePlayer'
import { videoErrorModal } from '../dialogs/journeys/videoErrorModal'

interface MediaState { playerReady?: boolean, inProgress?: boolean, youTubePlayer?: YouTubePlayer }

/** Puts a player into the element once the video service's script has arrived. */
export async function addGoogleAPIScript(
  elementId: string, mediaState: MediaState, videoId: string, journeyContext: { journeyId?: number, params?: unknown },
  level?: number, stage?: number, params: Record<string, string | number> = {},
): Promise<void> {
  // The member may have gone on before the script arrives.
  const place = () => document.getElementById(elementId)
  let hasFailed = false
  const failed = () => {
    if (hasFailed || !place()) return
    hasFailed = true
    videoErrorModal(journeyContext, 'journey_detail', { journeyId: journeyContext.journeyId, level, stage })
  }
  try {
    mediaState.youTubePlayer = await youTubePlayer(place, { videoId, params }, {
      ready: () => { mediaState.playerReady = true }, ended: () => { mediaState.inProgress = false }, failed,
    })
  } catch { failed() }
}
