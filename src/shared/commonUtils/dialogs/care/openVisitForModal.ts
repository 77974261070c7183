import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Patient, VisitForSelection } from '../../../visit_for/visitForSelection'

/** Closed with who the visit is for. */
export const openVisitForModal = (
  visitForChoices: Patient[], selectedData?: VisitForSelection | null, mixPanelParentEvent = '',
  backdrop: boolean | 'static' = true, backCallback?: () => void,
) => Orvia.services.modalService.open({
  templateUrl: OV_CONSTANTS.templateUrls.visitForModal, controller: 'VisitForModalCtrl', backdrop,
  resolve: { visitForChoices, selectedData: selectedData ?? {}, mixPanelParentEvent, backCallback },
})
