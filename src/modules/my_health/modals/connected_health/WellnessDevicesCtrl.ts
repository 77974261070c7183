import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'

type Id = string | number
interface Inputs { connectedWellnessDataIds?: Id | Id[] | null, modalInstance: ModalInstance<true | void> }

/** Which kinds of health data the member enters by hand. Closes with true when that has changed. */
export function WellnessDevicesCtrl({ healthIDService }: Services, { connectedWellnessDataIds, modalInstance }: Inputs) {
  const vm = reactive({
    /** By the kind's id, whether the member enters it by hand. Kinds that stay off have no entry. */
    wellness_connection: Object.fromEntries([connectedWellnessDataIds ?? []].flat().map((id) => [id, true])) as Record<Id, boolean>,
    saving: sending(() => translate('Error in updating wellness devices.'), { mayRepeat: true }),
    toggleWellness: (id: Id) => { vm.wellness_connection[id] = !vm.wellness_connection[id] },
    updateConnectedWellnessDevices,
    cancel: () => modalInstance.dismiss(),
  })

  function updateConnectedWellnessDevices() {
    const connected_wellness = Object.entries(vm.wellness_connection).map(([wellness_type, connected]) => ({ wellness_type, connected }))
    if (!connected_wellness.length) return modalInstance.close()
    void vm.saving.send(() => healthIDService.wellnessDevicesUpdate({ connected_wellness }), () => modalInstance.close(true))
  }
  return vm
}
export type WellnessDevicesCtrl = ReturnType<typeof WellnessDevicesCtrl>
