import { computed, reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { HealthDataSource } from '../../connected_health/wellness'

export enum Preference { Keep, Remove }
interface Inputs { disconnectedSources: HealthDataSource[], modalInstance: ModalInstance }

/** What becomes of the data of sources that are no longer connected, one after the other. */
export function RemoveSourceModalCtrl({ commonUtils, dodirUPIService }: Services, { disconnectedSources, modalInstance }: Inputs) {
  const vm = reactive({
    place: 0, count: disconnectedSources.length,
    source: computed((): HealthDataSource => disconnectedSources[vm.place]!),
    preference: Preference.Keep,
    apiError: undefined as string | undefined,
    async save() {
      vm.apiError = undefined
      try {
        if (vm.preference === Preference.Remove) await dodirUPIService.deleteSourceData(vm.source.id)
      } catch (error) {
        if (!commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) {
          vm.apiError = translate('An error occurred while deleting historical information. Please try again.')
        }
        return
      }
      if (vm.place + 1 === vm.count) return modalInstance.close()
      vm.place++
      vm.preference = Preference.Keep
    },
  })
  return vm
}
export type RemoveSourceModalCtrl = ReturnType<typeof RemoveSourceModalCtrl>
