import { translate } from '@/core/texts/texts'

/** For unexpected failures, and answers without a session: a hotel's network, for example, may answer for the platform. */
export const somethingWentWrong = () => translate('Oops. Something went wrong. Please try again, or contact support if it happens again.')

/** The answer to every kind of sign-in, to registration and to the Kinfold switch. */
export interface LoginResponse {
  auth_token: string
  /** The account's unique name, not the e-mail. */
  username?: string
  member_id?: string | number
  email?: string
  first_name?: string
  last_name?: string
  age?: number
  date_of_birth?: string
  language?: string
  human_api_public_token?: string
  human_api_email?: string
  is_plan_active?: boolean
  /** Absent means true: the account belongs to the person who signed in. */
  is_original_user?: boolean
  accepted_terms?: boolean
  is_saml_login?: boolean
  is_guest_user?: boolean
  is_demo?: boolean
  is_kinfold_restricted?: boolean
  onboarding_step_completed?: string
  /** `login_status` says whether the insurer's portal has accepted the member's credentials. */
  insurance_portal_data?: { login_status?: boolean, tfa_data_string?: string, member_payor_id?: number, tfa_status?: boolean }
  is_commitment_form_filled?: boolean | 'true' | 'false'
  employee_id?: string
  is_primary_subscriber?: boolean
  guideline_url?: string
  /** The password was right, but a second step is required. */
  two_factor_auth_type?: string
  sms_status?: string
  uid?: string
  validation_token?: string
  session_index?: string
  nps_events?: string[]
}

declare global {
  /** The signed-in member, kept for the session under `user_info`. */
  interface UserInfo {
    uuid?: string
    email?: string
    first_name?: string
    middle_name?: string
    last_name?: string
    age?: number
    date_of_birth?: string
    human_api_public_token?: string
    human_api_email?: string
    is_plan_active?: boolean
    is_original_user?: boolean
    accepted_terms?: boolean
    accepted_client_terms?: boolean
    isSamlLogin?: boolean
    pco_number?: string | null
    plan_name?: string
    state?: string
    primary_care_call?: string
    teladoc_page_redirect?: boolean
  }
}
