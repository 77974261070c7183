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
  /** For analytics each list of choices has a title of its own. */
  const eventOf = (name: string, title = TITLE) => `${mixPanelParentEvent}${title} - ${name}`
  const track = (name: string, title?: string) => mixPanelService.trackEvent(eventOf(name, title))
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
