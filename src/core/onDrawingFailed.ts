import { onErrorCaptured } from 'vue'
import type { ComponentPublicInstance } from 'vue'
import { Orvia } from './orvia'

/** How the built app and the one in development name the two moments. */
const DRAWING = /(render|setup) function$|runtime-[01]$/

/** For what holds parts of a page: hears of one that threw while it was drawn, and would be missing without a word. */
export function onDrawingFailed(failed: (part: ComponentPublicInstance | null) => void) {
  onErrorCaptured((error, part, moment) => {
    if (!DRAWING.test(moment)) return
    Orvia.services.commonUtils.captureException(error)
    failed(part)
    return false
  })
}
