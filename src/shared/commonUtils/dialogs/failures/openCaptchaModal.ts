/*
 * Opens the captcha dialog, tells its controller the page name, and ties the caller's optional
 * callbacks to the outcome: one for closed, the other for dismissed with its reason.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { onOutcome } from '../queue/onOutcome'

/** Asks guests for a captcha before they go on. */
export function openCaptchaModal(
  closeCallback?: () => void, dismissCallback?: (reason: unknown) => void, pageName?: string,
): void {
  const modal = Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.captchaModal, controller: 'CaptchaModalCtrl', resolve: { pageName },
  })
  onOutcome(modal, { closed: closeCallback, dismissed: dismissCallback })
}
