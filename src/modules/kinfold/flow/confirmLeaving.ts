import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface Leaving {
  heading: string
  text: string
  leaveText: string
  hasCross?: boolean
  stayEvent?: string
  leaveEvent?: string
}

/** Asks before an invitation or suggestion is given up. Returns whether the member leaves, or `undefined` if the question is closed. */
export const confirmLeaving = (question: Leaving): Promise<boolean | undefined> =>
  Orvia.services.modalService.open<boolean>({
    templateUrl: OV_CONSTANTS.templateUrls.kinfoldAddMemberFlowCloseConfirmModal, resolve: { ...question },
  }).result.catch(() => undefined)
