/*
 * Steps through the disconnected sources one at a time, with `place` as the index of the current
 * one. `save` moves on at once if the data is kept; otherwise it deletes the data first and moves
 * on after success, so a failure stays with the same source.
 */
import { computed, reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { HealthDataSource } from '../../connected_health/wellness'

export enum Preference { Keep, Remove }
interface Inputs { disconnectedSources: HealthDataSource[], modalInstance: ModalInstance }

/** Asks for each disconnected source whether to keep or delete its data. */
export function RemoveSourceModalCtrl({ dodirUPIService }: Services, { disconnectedSources, modalInstance }: Inputs) {
  const vm = reactive({
    place: 0, count: disconnectedSources.length,
    source: computed((): HealthDataSource => disconnectedSources[vm.place]!),
    preference: Preference.Keep,
    deleting: sending(() => translate('An error occurred while deleting historical information. Please try again.')),
    save() {
      const { id } = vm.source
      return vm.preference === Preference.Keep ? goOn() : vm.deleting.send(() => dodirUPIService.deleteSourceData(id), goOn)
    },
  })
  function goOn() {
    // With two sources, place 0 leads to place 1, and place 1 closes the dialog.
    if (vm.place + 1 === vm.count) return modalInstance.close()
    vm.place++
    vm.deleting.failure = undefined
    // Deleting must be chosen anew for each source.
    vm.preference = Preference.Keep
  }
  return vm
}
export type RemoveSourceModalCtrl = ReturnType<typeof RemoveSourceModalCtrl>
