import { onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { after } from '@/core/timers'

/** `isOver` becomes true when a document takes too long to show. */
export function pdfPatience() {
  let stop = () => {}
  const patience = reactive({
    isOver: false,
    begin() {
      stop()
      patience.isOver = false
      stop = after(OV_CONSTANTS.POLICY_PDF_TIMEOUT, () => {
        // Hidden tabs draw nothing, so start the waiting time anew.
        if (document.hidden) patience.begin()
        else patience.isOver = true
      })
    },
    end: () => stop(),
  })
  onScopeDispose(() => stop(), true)
  return patience
}
