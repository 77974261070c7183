import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { WellnessDeviceEntry } from '../../connected_health/wellness'

interface DevicesData { healthDataName?: string, wellnessDevices?: WellnessDeviceEntry[], primaryDevice?: WellnessDeviceEntry }
interface Inputs { devicesData: DevicesData, modalInstance: ModalInstance }

/** Whose readings of one kind count. */
export function PrimarySourceModalCtrl(
  { commonUtils, healthIDService }: Services, { devicesData: { healthDataName, primaryDevice, wellnessDevices }, modalInstance }: Inputs,
) {
  if (!healthDataName || !wellnessDevices) modalInstance.close()
  const vm = reactive({
    title: healthDataName, devices: wellnessDevices, chosen: primaryDevice?.id, apiError: undefined as Markup | undefined,
    async save() {
      vm.apiError = undefined
      try {
        await healthIDService.setPrimaryDevice(vm.chosen!)
        modalInstance.close()
      } catch (error) {
        if (commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) return
        vm.apiError = translateMarkup('An error occurred while updating preferred source. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
      }
    },
  })
  return vm
}
export type PrimarySourceModalCtrl = ReturnType<typeof PrimarySourceModalCtrl>
