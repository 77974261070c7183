import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import type { Choice } from '@/shared/records/choice'
import type { MemberInsurance } from '../insurance/insurancePayorsService'
import type { MemberPayor, MemberPayorEntry, PayorOption, PlanChoice } from '../insurance/payorService'
import { OTHER } from '../modals/insurance/InsurancePlanPayorModalCtrl'

const { INSURANCE_STATUS, INSURANCE_TIER: [PRIMARY] } = OV_CONSTANTS
const [, HISTORIC] = INSURANCE_STATUS

const TYPED_PLAN = -1

/**
 * `MAIN`: an insurer from the list. For one that isn't there, `SIGNUP_FOR_BETA`: the member helps to connect it;
 * `INFORMATION_ONLY`: they just leave its name.
 */
export type PayorState = 'MAIN' | 'SIGNUP_FOR_BETA' | 'INFORMATION_ONLY'

export interface InsuranceData {
  payor?: Pick<PayorOption, 'id' | 'name'> & Partial<PayorOption>
  /** Name of an insurer that isn't in the list. */
  payorName: string
  healthInsurancePlan?: PlanChoice | typeof OTHER
  /** Name of a plan that isn't in the list. */
  insurancePlanName: string
  member_insurance_id: string
  insuranceStatus?: Choice
  insuranceTier?: Choice
  /** `undefined`, like the password, if the saved login stays. */
  username?: string
  password?: string
}

export const emptyData = (): InsuranceData => ({
  payor: undefined, payorName: '', healthInsurancePlan: undefined, insurancePlanName: '', member_insurance_id: '',
  insuranceStatus: undefined, insuranceTier: undefined, username: '', password: '',
})

export function dataOf({ id, member_insurance_id, payor, plan, username }: MemberPayor): InsuranceData {
  return {
    ...emptyData(), payor: { id, name: payor }, member_insurance_id: member_insurance_id ?? '', username: username ?? '',
    ...plan && {
      healthInsurancePlan: plan.is_other_plan ? OTHER : { id: plan.id, name: plan.name },
      insurancePlanName: plan.is_other_plan ? plan.name : '',
      insuranceStatus: INSURANCE_STATUS[(plan.insurance_status ?? 0) - 1],
      insuranceTier: OV_CONSTANTS.INSURANCE_TIER[plan.tier ?? -1],
    },
  }
}

export const isHistoric = ({ insuranceStatus }: InsuranceData) => insuranceStatus?.id === HISTORIC!.id

/** The plans that new ones may replace. */
export interface CurrentPlans { count: number, primary?: MemberInsurance, secondary?: MemberInsurance }

export function currentPlansOf(insurances: MemberInsurance[]): CurrentPlans {
  const plans = insurances.filter(({ plan_tier_raw }) => plan_tier_raw !== undefined)
  const isPrimary = ({ plan_tier_raw }: MemberInsurance) => isSameId(plan_tier_raw, PRIMARY!.id)
  return {
    count: plans.length, primary: plans.findLast(isPrimary), secondary: plans.findLast((plan) => !isPrimary(plan)),
  }
}

type Credentials = Pick<MemberPayorEntry, 'is_rsa_encrypted' | 'password' | 'username'>

/** The request body for a new plan. `tier` is the answer to `askForTier`. */
export function newEntry(data: InsuranceData, credentials: Credentials, tier?: number): MemberPayorEntry {
  const { healthInsurancePlan: plan, insurancePlanName, insuranceStatus, insuranceTier, member_insurance_id, payor, payorName } = data
  return {
    payor: payor?.id ?? payorName, member_insurance_id, ...credentials,
    ...plan && {
      plan: {
        ...plan.id === OTHER.id ? { plan_id: TYPED_PLAN, name: insurancePlanName } : { plan_id: plan.id },
        tier: isHistoric(data) ? undefined : tier ?? insuranceTier?.id ?? PRIMARY!.id,
        insurance_status: insuranceStatus?.id,
      },
    },
  }
}

/** The `plan` in the request body for a changed plan. Expired plans keep their tier. */
export function changedPlan(data: InsuranceData, isExpired: boolean, tier?: number): MemberPayorEntry['plan'] {
  const { healthInsurancePlan: plan, insurancePlanName, insuranceStatus, insuranceTier } = data
  return plan && {
    tier: isHistoric(data) && !isExpired ? undefined : tier ?? insuranceTier?.id,
    insurance_status: insuranceStatus?.id,
    name: plan.id === OTHER.id ? insurancePlanName : undefined,
  }
}

export const changedEntry = (
  data: InsuranceData, { id, member_insurance_id }: MemberPayor, credentials: Credentials, plan: MemberPayorEntry['plan'],
): MemberPayorEntry => ({
  payor: id, ...credentials,
  ...data.member_insurance_id !== (member_insurance_id ?? '') && { member_insurance_id: data.member_insurance_id },
  ...plan && { plan },
})
