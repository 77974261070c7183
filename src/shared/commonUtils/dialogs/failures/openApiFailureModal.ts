import { OV_CONSTANTS } from '@/core/constants/first'
import { startAnew } from '@/core/guard/errorPages'
import { Orvia } from '@/core/orvia'

export interface ApiFailure { showCloseButton: boolean, nonDismissable: boolean, retry(): void, liveChat(): void }

/** For a failed request that the app can't go on without: members restart the app or ask for help. */
export const openApiFailureModal = (closable = false) => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.apiFailureModal, size: 'SIZE_400', backdrop: closable || 'static', keyboard: closable,
  resolve: {
    showCloseButton: closable,
    nonDismissable: !closable,
    retry: startAnew,
    liveChat: () => Orvia.services.loginFactory.liveChat(),
  },
})
