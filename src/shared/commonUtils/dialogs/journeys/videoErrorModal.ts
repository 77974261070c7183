/*
 * Opens a dialog with two ways out and passes it a callback for each. Both end the dialog first
 * and only then open the way back or the chat.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { wayBackIn } from '@/core/wayBack'

export interface VideoError { chooseAnother(): void, contactSupport(): void }

/** For a challenge's video that can't play: leads back, or to support. */
export function videoErrorModal(
  backContext: { params?: unknown } | undefined, fallbackState: string, fallbackParams?: RouteParams,
) {
  // The callbacks use `modal`, so they may run only after `open` has returned.
  const modal = Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.videoErrorModal, backdrop: 'static',
    resolve: {
      chooseAnother: () => {
        modal.dismiss()
        // The spread turns a missing `backContext` into an empty object.
        void leadBack(fallbackState, fallbackParams, { to: wayBackIn({ ...backContext }) })
      },
      contactSupport: () => {
        modal.close()
        Orvia.services.loginFactory.liveChat()
      },
    },
  })
  return modal
}
