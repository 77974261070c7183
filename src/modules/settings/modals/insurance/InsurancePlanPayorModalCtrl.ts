/*
 * Shows a searchable, paged list of insurers, or of one insurer's plans, and closes with the entry
 * picked. Typing narrows the rows already loaded at once, while the server is asked again only
 * after a pause. Until that pause ends isTyping stays true, so the view can tell an unfinished
 * search from an empty result.
 */
import { computed, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { endlessList } from '@/core/loading/endlessList'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { contains } from '@/core/texts/contains'
import { after } from '@/core/timers'
import type { ChoicePage, ChoiceQuery, PayorOption, PlanChoice } from '../../insurance/payorService'

/** The last entry of both lists, for an insurer or plan that isn't listed. */
export const OTHER = { id: 'other', name: 'Other' } as const

type Picked = PayorOption | PlanChoice | typeof OTHER
export interface PickerInputs {
  modalFor: 'PAYOR' | 'PLAN'
  /** The choice so far. */
  insurancePlanPayorInput?: { id: number | string }
  /** Only the plans of this insurer. */
  extraData?: { payor: number }
}

/** Picks an insurer or one of its plans. The dialog closes with the choice. */
export function InsurancePlanPayorModalCtrl(
  { payorService }: Services,
  { extraData, insurancePlanPayorInput, modalFor, modalInstance }: PickerInputs & { modalInstance: ModalInstance<Picked> },
) {
  const vm = reactive({
    isForPlan: modalFor === 'PLAN',
    current: insurancePlanPayorInput?.id,
    search: '',
    isTyping: false,
    onType,
    list: endlessList((page): Promise<ChoicePage<PayorOption | PlanChoice>> => {
      // The first page and a blank search are left undefined: page 1 with " cor " asks for { page:
      // undefined, search: 'cor' }.
      const query: ChoiceQuery = { page: page > 1 ? page : undefined, search: vm.search.trim() || undefined }
      // Plans need extraData with the insurer's id; opening with PLAN and without it throws here.
      return modalFor === 'PLAN' ? payorService.getMemberPlanChoice({ ...query, payor: extraData!.payor }) : payorService.getPayorTypeAhead(query)
    }),
    found: computed((): (PayorOption | PlanChoice)[] => vm.list.rows.filter(({ name }) => contains(name, vm.search))),
    // Closes with a copy, so the opener can't alter a loaded row or the shared OTHER.
    choose: (choice: Picked) => modalInstance.close({ ...choice }),
  })

  // Starts as an empty function so that the first keystroke, or a scope that ends before it, can
  // call it.
  let stopWaiting = () => {}
  onScopeDispose(() => stopWaiting())
  function onType() {
    vm.isTyping = true
    stopWaiting()
    stopWaiting = after(OV_CONSTANTS.TYPEAHEAD_SEARCH_DEBOUNCE, () => {
      vm.isTyping = false
      void vm.list.restart()
    })
  }
  return vm
}
export type InsurancePlanPayorModalCtrl = ReturnType<typeof InsurancePlanPayorModalCtrl>
