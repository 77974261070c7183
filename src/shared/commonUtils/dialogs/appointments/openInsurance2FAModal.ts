import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** If `show` is set, asks for the code that an insurer has sent to the member. `_welcome` is unused. */
export function openInsurance2FAModal(show?: unknown, _welcome?: boolean, backdrop: boolean | 'static' = true) {
  if (!show) return undefined
  return Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.intro2FAPromptModal, controller: 'Intro2FAPromptModalCtrl', backdrop,
  })
}
