/*
 * Holds the choice of a sort order until it is applied: `apply` closes the dialog with it, while
 * `cancel` dismisses the dialog and leaves the caller's order as it was.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'

const { SORT_OPTIONS } = OV_CONSTANTS
const NAMES = { [SORT_OPTIONS.DISTANCE]: 'Distance', [SORT_OPTIONS.ALPHABET]: 'A-Z Alphabetical', [SORT_OPTIONS.RELEVANCE]: 'Relevance' }

export interface SortChoice { sortBy?: string | null }
interface Given { filterPayload: SortChoice, sortOptions?: string[], modalInstance: ModalInstance<SortChoice> }

export function SortFilterCtrl(_: Services, { filterPayload, modalInstance, sortOptions = Object.keys(NAMES) }: Given) {
  // The options keep the order of `NAMES`, whatever the order of `sortOptions`, and values without
  // a name drop out.
  const vm = reactive({
    sortBy: filterPayload.sortBy ?? null,
    options: Object.entries(NAMES).filter(([value]) => sortOptions.includes(value)).map(([value, name]) => ({ value, name })),
    apply: () => modalInstance.close({ sortBy: vm.sortBy }),
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type SortFilterCtrl = ReturnType<typeof SortFilterCtrl>
