/** A claim, a visit or an assessment. */
export interface MedicalHistoryItem {
  id: number
  /** An entry of the language's `CLAIM_TYPE`. */
  category: string
  description: string
  date: string
  /** Name of the assessment, if the entry is one. */
  assessment?: string | null
  assessment_id?: number | null
  claim_id?: number | null
  claim_ids?: number[] | null
  claim_numbers?: string[] | null
  diagnoses?: string[] | null
  services?: string[] | null
  treatment_plan?: string[] | null
  medications?: string[] | null
  notes?: string[] | null
  billed_amount?: number | null
  you_pay?: number | null
  we_pay?: number | null
  claim_status?: string | null
  doctor_details?: {
    profile_pic?: string | null
    name?: string | null
    practice?: string | null
    address?: string | null
    phone_number?: string | null
  } | null
}
