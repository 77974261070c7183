import { reactive } from 'vue'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import type { PharmacyType, Plan, RtpbcPricing } from '../medicineRecords'

const USUAL_PLAN = 'PPO Gold $1,750'
const USUAL_PHARMACY = '1 Month Supply via in-network retail pharmacy'

/** What a medicine costs through the member's plan, and which drugs would do as well. */
export function planPrices({ prescriptionService }: Services, id: string, params: RouteParams) {
  const newest = latest()
  const drug = { is_formulary: params.isFormulary, drug_tier: params.drugTier }
  const plan_id = (params.planExternalId as string | undefined) ?? null

  const vm = reactive({
    plans: [] as Plan[],
    pharmacyTypes: [] as PharmacyType[],
    plan: undefined as Plan | undefined,
    pharmacyType: undefined as PharmacyType | undefined,
    price: undefined as number | null | undefined,
    similar: [] as NonNullable<RtpbcPricing['alternatives']>,
    isLoading: false,
    reload,
  })

  async function ask(answer: Promise<RtpbcPricing>) {
    vm.isLoading = true
    try {
      const { coverage_price } = await newest(answer)
      if (coverage_price) vm.price = coverage_price.patient_responsibility
    } catch { /* The last price stays. */ }
    vm.isLoading = false
  }
  function reload(): void {
    void ask(prescriptionService.getRtpbcInfo(id, {
      ...drug, plan_id: vm.plan?.external_id, pharmacy_type: vm.pharmacyType?.code, get_only_price: true,
    }))
  }

  void ask(prescriptionService.getRtpbcInfo(id, { ...drug, plan_id, get_only_price: true }))
  prescriptionService.getPlansInfo().then(({ pharmacy_types, plans }) => {
    vm.plans = plans
    vm.pharmacyTypes = pharmacy_types
    vm.plan = plans.find(({ name }) => name.includes(params.planName as string ?? USUAL_PLAN))
    vm.pharmacyType = pharmacy_types.find(({ display }) => display === USUAL_PHARMACY)
  }, () => {})
  prescriptionService.getRtpbcInfo(id, { ...drug, plan_id }).then(({ alternatives }) => { vm.similar = alternatives ?? [] }, () => {})
  return vm
}
export type PlanPrices = ReturnType<typeof planPrices>
