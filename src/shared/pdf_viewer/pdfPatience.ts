import { onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { after } from '@/core/timers'

/** A document that doesn't show in time gives way to an offer to try again. */
export function pdfPatience() {
  let stop = () => {}
  const patience = reactive({
    isOver: false,
    begin() {
      stop()
      patience.isOver = false
      stop = after(OV_CONSTANTS.POLICY_PDF_TIMEOUT, () => {
        // In a tab that is out of sight nothing is drawn, however soon the document arrives.
        if (document.hidden) patience.begin()
        else patience.isOver = true
      })
    },
    end: () => stop(),
  })
  onScopeDispose(() => stop(), true)
  return patience
}
