/*
 * Requests a medicine's price under one plan and, separately, its alternatives, and hands out both
 * in one reactive object. The first price request uses the plan id from the route; plans and
 * pharmacy types arrive on their own and preselect entries without asking for a price again. After
 * changing `plan` or `pharmacyType`, a caller has to call `reload`, which copies the selection
 * into `chosen`, the query that `pricing` reads whenever it loads.
 */
import { reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { RouteParams } from '@/core/routes'
import type { PharmacyType, Plan, RtpbcPricing, RtpbcQuery } from '../medicineRecords'

const USUAL_PLAN = 'PPO Gold $1,750'
const USUAL_PHARMACY = '1 Month Supply via in-network retail pharmacy'

/** What a medicine costs through the member's plan, and similar drugs. */
export function planPrices({ prescriptionService }: Services, id: string, params: RouteParams) {
  const drug = { is_formulary: params.isFormulary, drug_tier: params.drugTier }
  const plan_id = (params.planExternalId as string | undefined) ?? null
  let chosen: RtpbcQuery = { plan_id }

  const vm = reactive({
    plans: [] as Plan[],
    pharmacyTypes: [] as PharmacyType[],
    plan: undefined as Plan | undefined,
    pharmacyType: undefined as PharmacyType | undefined,
    pricing: loading(() => prescriptionService.getRtpbcInfo(id, { ...drug, ...chosen, get_only_price: true })),
    similar: [] as NonNullable<RtpbcPricing['alternatives']>,
    reload,
  })

  /** Clears the price first: it belongs to the last plan. */
  function reload() {
    chosen = { plan_id: vm.plan?.external_id, pharmacy_type: vm.pharmacyType?.code }
    vm.pricing.data = undefined
    void vm.pricing.load()
  }

  prescriptionService.getPlansInfo().then(({ pharmacy_types, plans }) => {
    vm.plans = plans
    vm.pharmacyTypes = pharmacy_types
    // Takes the first plan whose name contains the searched text, so the list's order matters when
    // several match.
    vm.plan = plans.find(({ name }) => name?.includes(params.planName as string || USUAL_PLAN))
    vm.pharmacyType = pharmacy_types.find(({ display }) => display === USUAL_PHARMACY)
  }, () => {})
  prescriptionService.getRtpbcInfo(id, { ...drug, plan_id }).then(({ alternatives }) => { vm.similar = recordsOf(alternatives) }, () => {})
  return vm
}
export type PlanPrices = ReturnType<typeof planPrices>
