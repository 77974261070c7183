import { backBySteps } from '@/core/backBySteps'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { SearchForm } from '../find_a_doctor/searchForm'
import { providerFilters } from '../provider_filters/providerFilters'
import type { ProviderFilterInputs } from '../provider_filters/providerFilters'

interface Inputs { filters: ProviderFilterInputs, form: SearchForm, modalInstance: ModalInstance<SearchForm> }

/** Closes with the changed search. */
export function FilterProviderModalCtrl(_: Services, { filters: inputs, form, modalInstance }: Inputs) {
  const filters = providerFilters(inputs, form)
  function apply() {
    filters.track(filters.events.apply)
    modalInstance.close(filters.write())
  }
  // Velmont only, without the second search: the distance opens first, and applying it closes both dialogs.
  if (isVelmont() && !inputs.usesService) {
    filters.applied = apply
    filters.openLocation()
  }

  // On phones the dialog fills the page, so "Back" closes it.
  backBySteps(() => false, modalInstance.dismiss, modalInstance)
  return {
    filters, apply,
    clear() {
      filters.track(filters.events.clear)
      modalInstance.close(filters.reset())
    },
  }
}
export type FilterProviderModalCtrl = ReturnType<typeof FilterProviderModalCtrl>
