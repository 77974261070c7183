/*
 * Opens the success dialog with one or two buttons' texts and handlers. Both handlers come from
 * `finish` and close the dialog, so cancelling isn't a dismissal.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'
import { onOutcome } from '../queue/onOutcome'

export interface ThumbsUp {
  title: string
  text: string
  buttonText: string
  subtitle?: string
  cancelButtonText?: string
  ok(): void
  cancel(): void
}
type Properties = Record<string, unknown>

/** Reports a success. `dismissCallback` runs only after Escape or a click outside, not after either button. */
export function thumbsUpModal(
  title: string, text: string, buttonText: string, okEvent?: string, subtitle?: string, okCallback?: () => void,
  finalCallback?: () => void, cancelButtonText?: string, cancelCallback?: () => void,
  dismissCallback?: (reason: unknown) => void, cancelEvent?: string, okProperties: Properties = {},
  cancelProperties: Properties = {},
): void {
  const finish = (callback?: () => void, event?: string, properties?: Properties) => () => {
    // The callback runs while the dialog is still open. If it throws, the event is still tracked
    // and the dialog still closes, and the error then goes on to the caller of the handler.
    try { callback?.() } finally {
      if (event) Orvia.services.mixPanelService.trackEvent(event, properties)
      modal.close()
    }
  }
  const modal = Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.thumbsUpModal, size: 'SIZE_400',
    resolve: {
      title, text, buttonText, subtitle, cancelButtonText,
      ok: finish(okCallback, okEvent, okProperties),
      cancel: finish(cancelCallback, cancelEvent, cancelProperties),
    },
  })
  // No `closed` callback is given, because `finish` has already run the callback of the button.
  onOutcome(modal, { dismissed: dismissCallback, ended: finalCallback })
}
