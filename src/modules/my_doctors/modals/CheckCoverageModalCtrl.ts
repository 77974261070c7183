import { computed, reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import { providerIdOf } from '../recordConnections'

interface Inputs {
  /** Without it nobody can be asked about. */
  id?: number
  name: string
  isFacility: boolean
  places?: { practice_location_id: number, name?: string }[]
  modalInstance: ModalInstance
}

/** Whether a plan is accepted. The answer comes as soon as the plan is chosen. */
export function CheckCoverageModalCtrl(
  { doctorsService, reziRireService }: Services, { id, isFacility, modalInstance, name, places = [] }: Inputs,
) {
  const plans = loading(() => reziRireService.getProviderInsurance())
  const vm = reactive({
    isFacility, plans,
    payors: computed((): InsuranceSelection[] => [...new Set(plans.data?.map(({ insurance_payor }) => insurance_payor))]
      .map((payor) => ({ insurance_payor: payor }))),
    offered: computed((): InsuranceSelection[] => plans.data?.filter(({ insurance_payor }) => insurance_payor === vm.payor?.insurance_payor) ?? []),
    payor: undefined as InsuranceSelection | undefined,
    plan: undefined as InsuranceSelection | undefined,
    answer: loading(check),
    choosePayor() {
      vm.plan = undefined
      void vm.answer.load()
    },
    /** A check that has failed is made again first. */
    goOn: () => vm.answer.error ? vm.answer.load() : modalInstance.close(),
  })

  async function check(): Promise<{ isCovered: boolean, name: string } | undefined> {
    if (!id || !vm.plan?.id) return
    const { is_covered, practice_locations } =
      await doctorsService.checkInsuranceCoverage({ ...providerIdOf(id, isFacility), insurance: vm.plan.id })
    const place = places.find(({ practice_location_id }) => practice_location_id === practice_locations?.[0])
    return { isCovered: is_covered, name: (place?.name ?? name).trim() }
  }
  return vm
}
export type CheckCoverageModalCtrl = ReturnType<typeof CheckCoverageModalCtrl>
