import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface Leaving {
  heading: string
  text: string
  leaveText: string
  hasCross?: boolean
  /** Analytics events of the two buttons. */
  stayEvent?: string
  leaveEvent?: string
}

/** Before an invitation comes to nothing. Answers whether it does; nothing when the member closes the question. */
export const confirmLeaving = (question: Leaving): Promise<boolean | undefined> =>
  Orvia.services.modalService.open<boolean>({
    templateUrl: OV_CONSTANTS.templateUrls.kinfoldAddMemberFlowCloseConfirmModal, resolve: { ...question },
  }).result.catch(() => undefined)
