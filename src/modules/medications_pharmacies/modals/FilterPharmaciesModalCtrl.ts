import { reactive, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { LocationSelection } from '@/shared/filters/location/locationSelection'
import type { Choice } from '@/shared/records/choice'

/** Where pharmacies are searched. The position is that of the device, or of a place that was looked up. */
export interface PharmacyLocationFilter extends LocationSelection { latitude?: number, longitude?: number }

interface Inputs {
  formData: PharmacyLocationFilter
  radiusChoices: Choice[]
  locationChoices: Choice[]
  modalInstance: ModalInstance<PharmacyLocationFilter>
}

/** Closes with `formData`, changed to the member's choices. */
export function FilterPharmaciesModalCtrl(
  { accountsService }: Services, { formData, locationChoices, modalInstance, radiusChoices }: Inputs,
) {
  const vm = reactive({
    radiusChoices, locationChoices,
    states: loading(() => accountsService.getStateOptions()),
    /** Set once the list of states has loaded or failed. Only a search by city needs a state, so the filter works without the list. */
    currentLocationSelection: undefined as LocationSelection | undefined,
    setValues,
  })

  /** A filter from an address holds copies of the choices, some perhaps no longer offered. So look them up among the offered ones. */
  watch(() => vm.states.isLoading, () => {
    const { city, distance, locationSelect, state, zipcode } = formData
    vm.currentLocationSelection ??= {
      city, zipcode,
      distance: radiusChoices.find(({ id }) => id === distance?.id),
      locationSelect: locationChoices.find(({ id }) => id === locationSelect?.id),
      state: vm.states.data?.find(({ value }) => value === state?.value),
    }
  })

  function setValues({ city, distance, locationSelect, state, zipcode }: LocationSelection) {
    modalInstance.close(Object.assign(formData, { city, distance, locationSelect, state, zipcode }))
  }

  return vm
}
export type FilterPharmaciesModalCtrl = ReturnType<typeof FilterPharmaciesModalCtrl>
