declare global {
  /** The member as the platform knows them; the last loaded one is `profileService.memberProfile`. */
  interface MemberProfile {
    id?: number
    user?: {
      first_name?: string
      middle_name?: string
      last_name?: string
      full_name?: string
      date_of_birth?: string
      age?: number
      gender?: string
      gender_code?: string
      /** With its country prefix. */
      phone?: string
      profile_pic?: string
      language?: string
    }
    address_line_1?: string
    address_line_2?: string
    city?: string
    state?: string
    zipcode?: string
    has_member_plan?: boolean
    has_company_plan?: boolean
    /** `insurance_type` is a key of `PLAN_BENEFITS_ICONS`. */
    current_plans?: { name?: string, insurance_type?: string, plan_benefit_file?: string, [field: string]: unknown }[]
    future_insurance_available?: boolean
    member_payor?: { id: number, is_tfa_active?: boolean } | null
    is_admin_impersonation?: boolean
    client_company_name?: string
    client_slug?: string
    plan_name?: string
    pco_number?: string | null
    primary_care_call?: string
    teladoc_page_redirect?: boolean
    external_service_ids?: Record<string, ExternalService> | null
    accepted_terms?: boolean
    accepted_client_terms?: boolean
    accept_new_terms?: { effective_date?: string, applicable_new_policy_trigger_id?: number } | null
    is_data_shared_with_client?: boolean
    display_sensitive_data?: boolean
  }
}

export interface ExternalService {
  relationship_id?: string
  /** The member's id as a patient of this service. */
  wpr_id?: string
  accessible_tiles?: Record<string, boolean>
  access_token?: string
  access_token_expiry?: string
}
