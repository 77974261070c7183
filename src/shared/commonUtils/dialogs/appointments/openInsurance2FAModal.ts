import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Asks for the code that an insurer has sent to the member. */
export function openInsurance2FAModal(show?: unknown, showWelcome?: unknown, backdrop: boolean | 'static' = true) {
  if (!show) return undefined
  return Orvia.services.modalService.open<void>({
    templateUrl: OV_CONSTANTS.templateUrls.intro2FAPromptModal, controller: 'Intro2FAPromptModalCtrl', size: 'SIZE_414',
    windowClass: 'animate-bottom', backdrop, resolve: { showWelcomeMsg: !!showWelcome },
  })
}
