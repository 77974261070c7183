/*
 * Backs the dialog shown when there is nothing to share, and leads on to the member's doctors or
 * to the search for one.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { whileHere } from '@/core/whileHere'

/** Explains where records come from, before there is anything to share. */
export function EmptyClinicalSummaryShareModalCtrl(
  { doctorsService }: Services, { modalInstance }: { modalInstance: ModalInstance },
) {
  const here = whileHere()
  const vm = reactive({ isLeaving: false, close: () => modalInstance.close(), openProviders })

  async function openProviders() {
    vm.isLeaving = true
    // A failed request counts as having no providers, just like a count of 0, so the search opens.
    const hasProviders = await here(doctorsService.getAssociatedDoctors().then(({ count }) => count > 0, () => false))
    // A failed page change is swallowed so that the dialog still closes.
    await openPage(hasProviders ? 'doctors_list' : 'find_a_doctor').catch(() => {})
    modalInstance.close()
  }
  return vm
}
export type EmptyClinicalSummaryShareModalCtrl = ReturnType<typeof EmptyClinicalSummaryShareModalCtrl>
