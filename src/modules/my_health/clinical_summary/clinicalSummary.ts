/** A physician whom the platform knows, or one who was added by hand. */
export interface RecordPhysician {
  user?: { name_prefix?: string, first_name: string, last_name: string } | null
  non_user?: { physician_name: string } | null
}

export interface EligibleCareNeed { id: number, title: string, due_date: string }
/** An entry of the older care needs. */
export interface CareNeedEntry { care_need_id: number, care_need_title: string, date: string }
export interface CarePlanEntry { id: number, date: string, item: string, has_detail: boolean, mixpanel_name: string }
export interface SummaryAllergy {
  /** The member's own word for an "Other" allergy. */
  name?: string | null
  severity?: string | null
  allergy: { name: string, type: { name: string, image: string } }
}
export interface SummaryDiagnosis { id: number, name: string, diagnosis_age?: number | string | null, self_reported: boolean }
export interface SummaryMedication {
  id: number
  category: 'prescription' | 'otc'
  frequency?: string | null
  prescribed_by?: string | null
  pharmaceutical: {
    name: string
    strength?: string | null
    strength_measure?: string | null
    has_generic_available?: boolean
    generic_name?: string | null
  }
}
/** A surgery or a procedure. */
export interface SummaryTreatment { type: string, date: string, physician?: RecordPhysician | string | null }
export interface SummaryEncounter { description: string, encounter_date: string, physician?: RecordPhysician | null }
/** The unit may be markup. */
export interface SummaryVital { date?: string | null, result: { name: string, value: number | string, unit?: string | null } }
export interface SummaryImmunization {
  name: string
  category?: string | null
  date?: string | null
  provider_name?: string | null
  multiple_practitioners?: { practitioner: string, date: string }[] | null
  /** In the order of `multiple_practitioners`. */
  multiple_physician_locations?: (string | null)[] | null
}
export interface SummaryFamilyDiagnosis { diagnosis: string, family_member: string, diagnosis_age?: number | string | null }

export interface ClinicalSummarySections {
  care_needs: { challenges: CareNeedEntry[] }
  eligible_care_needs: EligibleCareNeed[]
  care_plans: CarePlanEntry[]
  allergies: SummaryAllergy[]
  diagnosis: SummaryDiagnosis[]
  medications: { active_medications: SummaryMedication[], historical_medications: SummaryMedication[] }
  surgeries: SummaryTreatment[]
  procedures: SummaryTreatment[]
  encounters: SummaryEncounter[]
  vitals: SummaryVital[]
  immunizations: SummaryImmunization[]
  family_health_history: SummaryFamilyDiagnosis[]
}
export interface ClinicalSummary {
  summary: Partial<ClinicalSummarySections>
  /** If true, care needs come in `care_needs`, else in `eligible_care_needs`. */
  use_care_need_old_flow: boolean
  extra_data: { has_allergies: boolean, has_prescriptions: boolean, has_insurance_or_medical_connection: boolean }
  care_need_banner_content?: string | null
}

/** Times are in UTC. */
export interface SummaryPeriod { from_date?: string, to_date?: string }
export interface ClinicalSummaryShareRequest extends SummaryPeriod {
  email: string
  first_name: string
  last_name: string
  /** Id of a relationship choice, or "Self" for a download. */
  relationship: string | number
  /** Ids of section choices. */
  sections: number[]
  /** Ids of providers; an empty list means all. */
  physicians: number[]
}
export interface ShareHistoryEntry { first_name: string, last_name: string, relationship?: string | null, created_at: string }
