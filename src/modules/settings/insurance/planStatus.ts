import type { OV_CONSTANTS } from '@/core/constants'
import { endOfDay } from '@/core/texts/days'
import type { MemberInsurance } from './insurancePayorsService'

export type PlanStatus = keyof typeof OV_CONSTANTS.STATUS_LIST
type Plan = Pick<MemberInsurance, 'archived' | 'end_date' | 'plan_tier_raw'>

/** A plan runs to the end of its last day. */
export const hasEnded = ({ end_date }: Plan): boolean => !!endOfDay(end_date)?.isBefore()

/** Only current plans have a tier, so a plan with any value for it, even `null`, is current. */
export function statusOf(plan: Plan): PlanStatus {
  if (plan.plan_tier_raw !== undefined) return 'CURRENT'
  if (plan.archived) return 'ARCHIVED'
  return hasEnded(plan) ? 'EXPIRED' : 'OTHER'
}
