import { computed, reactive } from 'vue'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import type { Address } from '@/shared/commonUtils/text/getFullAddress'
import { postalAddress } from '@/shared/commonUtils/text/postalAddress'
import { providerIdOf } from '../recordConnections'

interface Inputs {
  id: number
  name: string
  isFacility: boolean
  places?: (Address & { practice_location_id: number, name?: string })[] | null
  modalInstance: ModalInstance
}

/** Checks the coverage as soon as a plan is chosen. */
export function CheckCoverageModalCtrl(
  { doctorsService, reziRireService }: Services, { id, isFacility, modalInstance, name, places }: Inputs,
) {
  let isAnswered = false
  const plans = loading(() => reziRireService.getProviderInsurance())
  const vm = reactive({
    isFacility, plans,
    screen: 'main' as 'main' | 'insuranceProvider' | 'policyType',
    /** The chosen insurer, then its chosen plan. */
    chosen: {} as InsuranceSelection,
    rows: computed((): InsuranceSelection[] => vm.screen === 'policyType'
      ? plans.data?.filter(({ insurance_payor }) => insurance_payor === vm.chosen.insurance_payor) ?? []
      : [...new Set(plans.data?.map(({ insurance_payor }) => insurance_payor))].map((insurance_payor) => ({ insurance_payor }))),
    answer: loading(check),
    choose(row: InsuranceSelection) {
      vm.chosen = row
      vm.screen = 'main'
      void vm.answer.load()
    },
    goOn: () => vm.answer.error && !isAnswered ? vm.answer.load() : modalInstance.close(),
  })

  async function check(): Promise<{ isCovered: boolean, name: string } | undefined> {
    const { id: insurance } = vm.chosen
    if (!insurance) return
    const { is_covered, practice_locations } =
      await doctorsService.checkInsuranceCoverage({ ...providerIdOf(id, isFacility), insurance })
    isAnswered = true
    const all = recordsOf(places)
    const place = all.find(({ practice_location_id }) => isSameId(practice_location_id, practice_locations?.[0]))
    // Another place of the same name may not take the plan, so the address tells which one does.
    const address = place && all.length > 1 && postalAddress(place)
    return { isCovered: is_covered, name: [(place?.name || name).trim(), address].filter(Boolean).join(', ') }
  }
  return vm
}
export type CheckCoverageModalCtrl = ReturnType<typeof CheckCoverageModalCtrl>
