import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

export interface ConnectionRemovalReason {
  reasonId: number
  /** The member's own words, where the reason asks for them. */
  other: string
}

/** Asks why a connection goes, beginning with `answer`. Dismissed with true when the reasons to choose from did not arrive. */
export const openRemoveConnectionModal = (answer?: ConnectionRemovalReason) => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.removeConnectionReasonModal, controller: 'RemoveConnectionReasonModalCtrl',
  resolve: { answer },
})
