import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'

type Id = string | number
interface Inputs { connectedWellnessDataIds?: Id | Id[], modalInstance: ModalInstance<true | string | void> }

/** Which kinds of health data the member enters by hand. Closes with true, with what went wrong, or with nothing to save. */
export function WellnessDevicesCtrl({ healthIDService }: Services, { connectedWellnessDataIds = [], modalInstance }: Inputs) {
  const vm = reactive({
    /** Those the member has or has touched, by id. */
    wellness_connection: Object.fromEntries([connectedWellnessDataIds].flat().map((id) => [id, true])) as Record<Id, boolean>,
    isSaving: false,
    toggleWellness: (id: Id) => { vm.wellness_connection[id] = !vm.wellness_connection[id] },
    updateConnectedWellnessDevices,
    cancel: () => modalInstance.dismiss(),
  })

  async function updateConnectedWellnessDevices() {
    const connected_wellness = Object.entries(vm.wellness_connection).map(([wellness_type, connected]) => ({ wellness_type, connected }))
    if (!connected_wellness.length) return modalInstance.close()
    vm.isSaving = true
    try {
      await healthIDService.wellnessDevicesUpdate({ connected_wellness })
      modalInstance.close(true)
    } catch {
      modalInstance.close(translate('Error in updating wellness devices.'))
    }
  }
  return vm
}
export type WellnessDevicesCtrl = ReturnType<typeof WellnessDevicesCtrl>
