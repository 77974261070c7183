import { onErrorCaptured } from 'vue'
import type { ComponentPublicInstance } from 'vue'
import { Orvia } from './orvia'

/** Vue's names for errors in `render` and `setup`, in development and in the built app. */
const DRAWING = /(render|setup) function$|runtime-[01]$/

/** Calls `failed` when a component inside this one throws while it is drawn. Otherwise the component would just be missing. */
export function onDrawingFailed(failed: (part: ComponentPublicInstance | null) => void) {
  onErrorCaptured((error, part, moment) => {
    if (!DRAWING.test(moment)) return
    Orvia.services.commonUtils.captureException(error)
    failed(part)
    return false
  })
}
