import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { Patient, VisitForSelection } from './visitForSelection'

interface Inputs {
  visitForChoices: Patient[]
  selectedData: VisitForSelection
  mixPanelParentEvent: string
  backCallback?: () => void
  modalInstance: ModalInstance<VisitForSelection>
}

export function VisitForModalCtrl({ commonUtils, mixPanelService }: Services, inputs: Inputs) {
  const { visitForChoices, selectedData, mixPanelParentEvent, backCallback, modalInstance } = inputs
  const track = (action: string) =>
    mixPanelService.trackEvent(`${mixPanelParentEvent}Clicked Who is this visit for? - Clicked ${action}`)

  const vm = reactive({
    visitForChoices: commonUtils.cloneObject(visitForChoices),
    selectedData: commonUtils.cloneObject(selectedData),
    back() {
      track('back')
      backCallback?.()
      modalInstance.dismiss()
    },
    apply() {
      track('Apply')
      modalInstance.close(vm.selectedData)
    },
  })
  return vm
}
export type VisitForModalCtrl = ReturnType<typeof VisitForModalCtrl>
