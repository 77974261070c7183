import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface ConnectionRemovalReason {
  reasonId: number
  /** The member's own words, where the reason asks for them. */
  other: string
}

/** Asks why a connection is removed; `answer` is preselected. Dismissed with true when the reasons failed to load. */
export const openRemoveConnectionModal = (answer?: ConnectionRemovalReason) => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.removeConnectionReasonModal, controller: 'RemoveConnectionReasonModalCtrl',
  resolve: { answer },
})
