/** An insurer's plan, on offer or chosen. Parts are missing while members still choose. */
export interface InsuranceSelection {
  /** "SELF_PAY" and "NOT_FOUND" are answers without an insurance. */
  id?: number | string
  insurance_payor?: string
  insurance_plan?: string
  insurance_payor_error?: string
  insurance_plan_error?: string
}
