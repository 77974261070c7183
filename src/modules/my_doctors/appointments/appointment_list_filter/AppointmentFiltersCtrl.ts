import { reactive } from 'vue'
import type { Loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { AppointmentFilterChoices, AppointmentFilterSelection } from '@/shared/records/appointmentRecords'

interface Inputs {
  choices: Loading<AppointmentFilterChoices>
  selection?: AppointmentFilterSelection
  mixPanelParentEvent?: string
  modalInstance: ModalInstance<AppointmentFilterSelection>
}
const TITLE = 'Appointment List Filter'

/** Which appointments a list shows. Closes with the choice; an empty one shows them all. */
export function AppointmentFiltersCtrl(
  { mixPanelService }: Services, { choices, mixPanelParentEvent = '', modalInstance, selection }: Inputs,
) {
  const eventOf = (name: string) => `${mixPanelParentEvent}${TITLE} - ${name}`
  const track = (event: string) => mixPanelService.trackEvent(eventOf(event))
  const vm = reactive({
    title: TITLE, choices, selection: { ...selection }, eventOf, track,
    apply() {
      track('Clicked Apply Filters')
      modalInstance.close(vm.selection)
    },
    clear() {
      track('Clicked Clear Filters')
      modalInstance.close({})
    },
  })
  return vm
}
export type AppointmentFiltersCtrl = ReturnType<typeof AppointmentFiltersCtrl>
