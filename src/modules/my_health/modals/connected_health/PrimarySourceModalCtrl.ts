/*
 * Lets the member pick one of the devices for a kind of health data and saves it as the primary
 * one. The choice starts at the current primary device, and `save` closes the dialog once the
 * request has succeeded.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { WellnessDeviceEntry } from '../../connected_health/wellness'

interface DevicesData { healthDataName?: string, wellnessDevices?: WellnessDeviceEntry[], primaryDevice?: WellnessDeviceEntry }
interface Inputs { devicesData: DevicesData, modalInstance: ModalInstance }

/** Chooses the source whose readings count. */
export function PrimarySourceModalCtrl(
  { healthIDService }: Services, { devicesData: { healthDataName, primaryDevice, wellnessDevices }, modalInstance }: Inputs,
) {
  // The code below still runs after this, which is why title and devices may be undefined there.
  if (!healthDataName || !wellnessDevices) modalInstance.close()
  const vm = reactive({
    title: healthDataName, devices: wellnessDevices, chosen: primaryDevice?.id,
    saving: sending(() => translateMarkup(
      'An error occurred while updating preferred source. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')),
    save() {
      // Needs a choice: without a primary device, `chosen` is undefined until the member picks
      // one.
      const id = vm.chosen!
      return vm.saving.send(() => healthIDService.setPrimaryDevice(id), () => modalInstance.close())
    },
  })
  return vm
}
export type PrimarySourceModalCtrl = ReturnType<typeof PrimarySourceModalCtrl>
