/** A plan of an insurer, as a choice and as what was chosen. While members choose, parts may be missing. */
export interface InsuranceSelection {
  /** "SELF_PAY" and "NOT_FOUND" are answers without an insurance. */
  id?: number | string
  insurance_payor?: string
  insurance_plan?: string
  insurance_payor_error?: string
  insurance_plan_error?: string
}
