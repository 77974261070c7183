/*
 * Lists the drugs of a health plan and filters them as the member types. Picking a plan loads its
 * list anew, while the search runs over the loaded rows without a request: a drug shows if any of
 * its values contains the text. Opening a drug passes the search and the plan on to its details.
 */
import { computed, reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { contains } from '@/core/texts/contains'
import { readWayBack } from '@/core/wayBack'
import type { FormularyDrug, Plan } from '../medicineRecords'

const USUAL_PLAN = 'PPO Gold $1,750'

/** The drugs that a plan pays for. */
export function FormularyCtrl({ prescriptionService }: Services) {
  // Read by the loader of `drugs` at each load, so `changePlan` has to set it before it calls
  // `load`.
  let planId: string | undefined
  const vm = reactive({
    search: '',
    plan: undefined as Plan | undefined,
    plans: loading(getPlans),
    drugs: loading(() => prescriptionService.getFormularyList({ plan_id: planId })),
    shown: computed((): FormularyDrug[] =>
      (vm.drugs.data ?? []).filter((drug) => Object.values(drug).some((value) => contains(String(value ?? ''), vm.search)))),
    hasWayBack: !!readWayBack().back,
    changePlan, openDrug,
  })

  async function getPlans(): Promise<Plan[]> {
    const { plans } = await prescriptionService.getPlansInfo()
    // Matches part of the name. If no plan has it, none is preselected.
    vm.plan = plans.find(({ name }) => name?.includes(USUAL_PLAN))
    return plans
  }
  function changePlan(plan: Plan | undefined) {
    vm.plan = plan
    planId = plan?.external_id
    // Each plan has its own tiers, so the old list goes at once.
    vm.drugs.data = undefined
    void vm.drugs.load()
  }
  function openDrug({ chip_name, id }: FormularyDrug) {
    void openPage('medication_details', {
      memberPharmaceuticalId: id, search: vm.search, drugTier: chip_name, isFormulary: true, tab: 'pricing', planName: vm.plan?.name,
      planExternalId: vm.plan?.external_id,
    })
  }
  return vm
}
export type FormularyCtrl = ReturnType<typeof FormularyCtrl>
