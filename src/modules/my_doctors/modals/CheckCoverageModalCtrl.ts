import { computed, reactive } from 'vue'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import type { ModalInstance } from '@/shared/modal/modalService'
import { providerIdOf } from '../recordConnections'

interface Inputs {
  id: number
  name: string
  isFacility: boolean
  places?: { practice_location_id: number, name?: string }[]
  modalInstance: ModalInstance
}

/** Whether a plan is accepted. The answer comes as soon as the plan is chosen. */
export function CheckCoverageModalCtrl(
  { doctorsService, reziRireService }: Services, { id, isFacility, modalInstance, name, places = [] }: Inputs,
) {
  const newest = latest()
  const plans = loading(() => reziRireService.getProviderInsurance({}, true))
  const vm = reactive({
    isFacility, plans,
    payors: computed((): InsuranceSelection[] => [...new Set(plans.data?.map(({ insurance_payor }) => insurance_payor))]
      .map((payor) => ({ insurance_payor: payor }))),
    offered: computed((): InsuranceSelection[] => plans.data?.filter(({ insurance_payor }) => insurance_payor === vm.payor?.insurance_payor) ?? []),
    payor: undefined as InsuranceSelection | undefined,
    plan: undefined as InsuranceSelection | undefined,
    answer: undefined as { isCovered: boolean, name: string } | undefined,
    hasFailed: false,
    choosePayor() { vm.plan = vm.answer = undefined },
    check,
    close: () => modalInstance.close(),
  })

  async function check(): Promise<void> {
    vm.answer = undefined
    vm.hasFailed = false
    if (!vm.plan?.id) return
    try {
      const { is_covered, practice_locations: [covered] = [] } =
        await newest(doctorsService.checkInsuranceCoverage({ ...providerIdOf(id, isFacility), insurance: vm.plan.id }))
      const place = places.find(({ practice_location_id }) => practice_location_id === covered)
      vm.answer = { isCovered: is_covered, name: (place?.name ?? name).trim() }
    } catch {
      vm.hasFailed = true
    }
  }
  return vm
}
export type CheckCoverageModalCtrl = ReturnType<typeof CheckCoverageModalCtrl>
