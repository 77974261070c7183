import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { goBackToState } from '../../navigation/goBackToState'

export interface VideoError { chooseAnother(): void, contactSupport(): void }

/** A challenge's video cannot play: back to where the member came from, or help. */
export function videoErrorModal(
  backContext: { params?: unknown } | undefined, fallbackState: string, fallbackParams?: RouteParams,
) {
  const modal = Orvia.services.modalService.open<void>({
    templateUrl: OV_CONSTANTS.templateUrls.videoErrorModal, size: 'SIZE_414', windowClass: 'animate-bottom',
    backdrop: 'static',
    resolve: {
      chooseAnother: () => {
        modal.dismiss()
        void goBackToState(backContext?.params, fallbackState, fallbackParams)
      },
      contactSupport: () => {
        modal.close()
        Orvia.services.loginFactory.liveChat()
      },
    } satisfies VideoError,
  })
  return modal
}
