import { reactive, watch } from 'vue'
import type { Loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { AppointmentFilterChoices, AppointmentFilterSelection } from '@/shared/records/appointmentRecords'
import { namesakes, providerLines } from '@/shared/records/namesakes'

interface Inputs {
  choices: Loading<AppointmentFilterChoices>
  selection?: AppointmentFilterSelection
  mixPanelParentEvent?: string
  modalInstance: ModalInstance<AppointmentFilterSelection>
}
const TITLE = 'Appointment List Filter'

/** Closes with the selected filters. Without any, the list shows all appointments. */
export function AppointmentFiltersCtrl(
  { doctorsService, mixPanelService }: Services, { choices, mixPanelParentEvent = '', modalInstance, selection }: Inputs,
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

  // Providers may share a name, so load details that tell them apart.
  watch(() => recordsOf(vm.choices.data?.provider), (providers) => {
    for (const one of namesakes(providers, ({ user }) => user.full_name)) {
      doctorsService.doctorProfile(one.id, { ignore_error: true }).then((found) => { one.lines = providerLines(found) }, () => {})
    }
  }, { immediate: true })
  return vm
}
export type AppointmentFiltersCtrl = ReturnType<typeof AppointmentFiltersCtrl>
