import { reactive } from 'vue'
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
      stop = after(OV_CONSTANTS.POLICY_PDF_TIMEOUT, () => { patience.isOver = true })
    },
    end: () => stop(),
  })
  return patience
}
