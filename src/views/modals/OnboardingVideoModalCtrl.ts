/*
 * Shows a video in a dialog and closes the dialog when the player inside the iframe reports the
 * end. The two sides talk only through window messages, which start once `loadIframe` gets the
 * iframe. The end of the video closes the dialog, while `closeModal` dismisses it.
 */
import { onScopeDispose } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

/** Closes by itself when the video has ended. */
export function OnboardingVideoModalCtrl(
  { commonUtils }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  const videoUrl = Orvia.rootScope.APP_URLS?.onboarding_video_url
  const heard = new AbortController()
  onScopeDispose(() => heard.abort())

  /** Makes the video player report when the video has ended. */
  function loadIframe({ contentWindow: player }: HTMLIFrameElement) {
    try {
      // The browser delivers a message only while the frame shows this origin.
      const { origin } = new URL(videoUrl!, location.href)
      const ask = (method: string, value?: string) => player!.postMessage(JSON.stringify({ method, value }), origin)
      addEventListener('message', ({ data, source }: MessageEvent<unknown>) => {
        // Other frames and windows post to this window too, so only the player's own messages
        // count.
        if (source !== player) return
        const { event, method } = read(data)
        // The player may have sent "ready" before the listener existed. The answer to the ping
        // below covers that case.
        if (event === 'ready' || method === 'ping') ask('addEventListener', 'ended')
        if (event === 'ended') modalInstance.close()
      }, { signal: heard.signal })
      ask('ping')
    } catch (error) {
      commonUtils.captureException(`Vimeo Player Error: ${JSON.stringify(error)}`)
    }
  }
  return { videoUrl, loadIframe, closeModal: () => modalInstance.dismiss() }
}
export type OnboardingVideoModalCtrl = ReturnType<typeof OnboardingVideoModalCtrl>

function read(message: unknown): { event?: string, method?: string } {
  try {
    return (typeof message === 'string' ? JSON.parse(message) : message) as object ?? {}
  } catch {
    return {}
  }
}
