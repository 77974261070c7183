import { OV_CONSTANTS } from '@/core/constants'
import type { InsuranceSelection } from './insuranceSelection'

const { SELF_PAY, NOT_FOUND } = OV_CONSTANTS.commonInsuranceFilterOptions

/** Whether the entry says "self pay" or "not listed" instead of an insurance. */
export const isSpecial = (entry?: InsuranceSelection) => entry?.id === SELF_PAY || entry?.id === NOT_FOUND

/** Insurers to choose from for `entry`: those with a plan left after the other entries. */
export function payorsFor(
  entry: InsuranceSelection, chosen: InsuranceSelection[], choices: InsuranceSelection[],
): string[] {
  const left = new Map<string, number>()
  for (const { insurance_payor: payor } of choices) if (payor) left.set(payor, (left.get(payor) ?? 0) + 1)
  for (const { insurance_payor: payor } of chosen) {
    if (payor && payor !== entry.insurance_payor) left.set(payor, (left.get(payor) ?? 0) - 1)
  }
  return [...left.keys()].filter((payor) => left.get(payor)! > 0)
}

/** The plans of the entry's insurer that are not chosen yet. */
export const plansFor = (entry: InsuranceSelection, chosen: InsuranceSelection[], choices: InsuranceSelection[]) =>
  choices.filter(({ id, insurance_payor: payor }) =>
    payor === entry.insurance_payor && !chosen.some((one) => one.id === id))
